#include "engine/assets/Assets.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// Fills the label beside it with a text file of the app.
class PackagedText : public engine::Component {
public:
    std::string file;

    void onCreate() override { get<engine::Label>()->text = engine::assets().text(file).value(); }

    FIELDS(file)
};
REGISTER(PackagedText);

}  // namespace Kelvaro
