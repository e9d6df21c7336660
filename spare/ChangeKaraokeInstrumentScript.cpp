#include <utility>
#include <vector>

#include "engine/midi/Midi.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Gives the channels of a karaoke scene their General MIDI programs.
class ChangeKaraokeInstrumentScript : public engine::Component {
public:
    int instrumentNrToChangeTo = 0, channel = 0;
    bool changeInstrumentNow = false;
    std::vector<int> instrumentNrToChangeToArray;  // one a channel, sent five seconds after the start

    void changeInstrument() { engine::midi().out.programChange(instrumentNrToChangeTo, channel); }
    void setInstrumentArray() {
        for (int number = 0; int program : instrumentNrToChangeToArray)
            engine::midi().out.programChange(program, number++);
    }

    void onStart() override { callLater(&ChangeKaraokeInstrumentScript::setInstrumentArray, 5); }
    void onFrame() override {
        if (std::exchange(changeInstrumentNow, false)) changeInstrument();
    }

    FIELDS(instrumentNrToChangeTo, channel, changeInstrumentNow, instrumentNrToChangeToArray)
    OPERATIONS(changeInstrument)
};

REGISTER(ChangeKaraokeInstrumentScript);

}  // namespace Kelvaro
