#include "engine/ui/Grid.h"

namespace Kelvaro {

/// For a button that makes a grid's cells wide and narrow in turn.
class AdjustLayout : public engine::Component {
public:
    engine::Ref<engine::Grid> gridLayoutGroup;
    int layoutModeNr = 0;  // 0: wide comes next

    void changeLayout() {
        gridLayoutGroup->cellSize.x = layoutModeNr == 0 ? 650 : 500;
        layoutModeNr = layoutModeNr == 0 ? 1 : 0;
    }

    FIELDS(gridLayoutGroup, layoutModeNr)
    OPERATIONS(changeLayout)
};
REGISTER(AdjustLayout);

}  // namespace Kelvaro
