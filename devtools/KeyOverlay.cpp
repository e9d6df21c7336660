#include "engine/graphics/Painter.h"
#include "engine/ui/Graphic.h"
#include "instruments/detection/SoundDetection.h"
#include "notation/Pitches.h"

using namespace engine;

namespace Kelvaro::SoundDetection {

/// For developers: a line for each key of a piano, in its colour while it is heard. Two marks below it
/// show that its press and its latest hit are fresh.
class KeyOverlay : public Graphic {
public:
    Ref<PitchDetectDemo> driver;

    void draw(Painter& painter) override {
        if (!SoundDetection::extraDebug || !driver) return;
        for (int note = lowest; note <= highest; ++note) drawKey(painter, *driver->midiKeys.GetMidiKey(note));
    }

    MORE_FIELDS(Graphic, driver)

private:
    static constexpr int lowest = 21, highest = 108;

    void drawKey(Painter& painter, const MidiKey& key) {
        constexpr double fresh = 0.06;
        const auto line = [&](float from, float to, Color paint) {
            const Rect all = area();
            const float x =
                all.min.x + all.size.x * (float(key.noteNr - lowest) + 0.5f) / (highest - lowest + 1);
            painter.picture(nullptr, transform().matrix(), {{x - 4, all.min.y + from}, {8, to - from}},
                            {paint});
        };
        const bool isBlack = Notation::NotationHelper::NoteNameFromNumber(key.noteNr).ends_with('#');
        if (!key.isPressed) return line(40, 140, isBlack ? Color::black() : Color());
        const float shade = isBlack ? 0.8f : 1;
        const Color tone = Notation::NotationHelper::ToneColor(key.noteNr) * Color{shade, shade, shade, 1};
        line(40, 140, tone);
        if (driver->soundTime() - key.pressTime < fresh) line(20, 34, tone);
        if (driver->soundTime() - key.lastPressTime < fresh) line(0, 14, tone);
    }
};

REGISTER(KeyOverlay);

}  // namespace Kelvaro::SoundDetection
