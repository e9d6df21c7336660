#pragma once

#include <string>

#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// One answer to a story's question.
class SelectCell : public engine::Component {
public:
    engine::Ref<engine::Label> text;
    engine::Ref<engine::Image> image;  // hidden for an answer that is only a text
    std::string currentAnswer;
    int answerNr = 0;

    void Select();

    FIELDS(text, image, answerNr)
    OPERATIONS(Select)
};

}  // namespace Kelvaro
