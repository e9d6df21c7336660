#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/ui/forms/InputField.h"
#include "wordgames/creator/TypedLines.h"

namespace Kelvaro {

/// The table in which one game's content is typed: a line's number, and a field for each column.
class CreatorPage : public engine::Component {
public:
    static constexpr int mostLines = 40;

    std::vector<std::string> columns, columnKeys;  // what each field asks for, and the text's key
    std::shared_ptr<engine::Template> lineTemplate, fieldTemplate;

    /// Shows the next line that is hidden, or a new one.
    void addMoreLines();
    /// Hides all lines but the first, and all fields but those of these columns. What they hold stays.
    void resetInputsUI(std::vector<int> shownColumns);

    /// Of the lines and fields that are shown.
    std::vector<TypedLine> typed() const;
    /// In place of those before.
    void showRemarks(const std::vector<LeftOutLine>& leftOut);

    void onCreate() override;

    FIELDS(columns, columnKeys, lineTemplate, fieldTemplate)

private:
    std::vector<engine::InputField*> shownFieldsOf(int line) const;
    int shownLineCount() const;
    void makeLine();
    void showColumns(engine::SceneObject& line) const;
    void goToLine(int line);

    std::vector<int> shownColumns_;
};

}  // namespace Kelvaro
