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
    std::vector<float> columnShares;               // of a line's width; none: all have the same
    std::shared_ptr<engine::Template> lineTemplate, fieldTemplate, headingTemplate;
    engine::Ref<engine::SceneObject> headings;  // over several columns: a field that is filled tells no more

    /// Adds one at the end, ready to be typed into. False when there are as many as there can be.
    bool addMoreLines();
    /// Hides all fields but those of these columns. What they hold stays.
    void resetInputsUI(std::vector<int> shownColumns);
    bool holdsText() const;

    /// Of the fields that are shown.
    std::vector<TypedLine> typed() const;
    /// In place of those before.
    void showRemarks(const std::vector<LeftOutLine>& leftOut);

    void onCreate() override;

    FIELDS(columns, columnKeys, columnShares, lineTemplate, fieldTemplate, headingTemplate, headings)

private:
    std::vector<engine::InputField*> shownFieldsOf(int line) const;
    std::string headingOf(std::size_t column) const;
    void makeHeadings();
    engine::SceneObject& makeCell(const engine::Template& cell, engine::SceneObject& row,
                                  std::size_t column) const;
    void makeLine();
    void showColumns(engine::SceneObject& fields) const;
    void goToLine(int line);

    std::vector<int> shownColumns_;
};

}  // namespace Kelvaro
