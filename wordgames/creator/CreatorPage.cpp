/*
 * Builds a page of input lines from templates and returns what is typed there. The lines are the
 * children of this object, so the child count is the number of lines, and a line's index is its
 * printed number less one. `shownColumns_` decides which fields are visible and in which order
 * `typed` returns them; hidden fields keep their text.
 */
#include "wordgames/creator/CreatorPage.h"

#include <numeric>

#include "app/localization/Worded.h"
#include "engine/core/Contains.h"
#include "engine/text/Label.h"
#include "engine/ui/Focus.h"
#include "engine/ui/LayoutGroup.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CreatorPage);

void CreatorPage::onCreate() {
    constexpr int linesAtFirst = 3;
    shownColumns_.resize(columns.size());
    // Shows every column at first, as 0, 1, 2 for three. This must precede `makeLine`, which hides
    // the columns that aren't listed.
    std::iota(shownColumns_.begin(), shownColumns_.end(), 0);
    if (columns.size() > 1) makeHeadings();
    for (int i = 0; i < linesAtFirst; ++i) makeLine();
}

std::string CreatorPage::headingOf(std::size_t column) const {
    return worded(columnKeys.at(column), columns[column]);
}

SceneObject& CreatorPage::makeCell(const Template& cell, SceneObject& row, std::size_t column) const {
    SceneObject& made = cell.make(&row);
    // Columns beyond the list of shares keep the template's own `grow`.
    if (column < columnShares.size()) made.get<LayoutItem>()->grow = columnShares[column];
    return made;
}

void CreatorPage::makeHeadings() {
    for (std::size_t column = 0; column < columns.size(); ++column)
        makeCell(*headingTemplate, *headings, column).get<Label>()->text = headingOf(column);
}

std::vector<InputField*> CreatorPage::shownFieldsOf(int line) const {
    std::vector<InputField*> fields;
    // A column is a cell's position under "fields", so nothing else may stand among the cells.
    for (const int column : shownColumns_)
        fields.push_back(
            object().child(line)->child("fields")->child(column)->getBelow<InputField>(/*inactiveToo=*/true));
    return fields;
}

bool CreatorPage::addMoreLines() {
    if (object().childCount() == mostLines) return false;
    makeLine();
    shownFieldsOf(object().childCount() - 1).front()->select();
    return true;
}

void CreatorPage::makeLine() {
    SceneObject& line = lineTemplate->make(&object());
    // Counted after the line was added, so the first is 1.
    const int number = object().childCount();
    line.name = "line" + std::to_string(number);
    line.child("number")->get<Label>()->text = std::to_string(number);
    SceneObject& fields = *line.child("fields");
    for (std::size_t column = 0; column < columns.size(); ++column) {
        SceneObject& made = makeCell(*fieldTemplate, fields, column);
        made.name = "field" + std::to_string(column + 1);
        auto& field = *made.getBelow<InputField>(/*inactiveToo=*/true);
        field.placeholder->text = headingOf(column);
        // A remark speaks of the text as it was, so typing in the line clears it.
        field.onChanged.connect(*this,
                                [&line](InputField*) { line.child("remark")->get<Label>()->text = ""; });
        if (columns.size() == 1)
            field.onSubmitted.connect(*this, [this, number](InputField*) { goToLine(number); });
    }
    showColumns(fields);
}

/// A list of words is typed with the return key alone. After the last line it types nothing more.
void CreatorPage::goToLine(int line) {
    // Past the last line, `addMoreLines` selects the line it makes; at the limit the focus is
    // dropped.
    if (line < object().childCount())
        shownFieldsOf(line).front()->select();
    else if (!addMoreLines())
        focus().set(nullptr);
}

void CreatorPage::showColumns(SceneObject& fields) const {
    for (const auto& field : fields.children())
        field->setActive(contains(shownColumns_, field->siblingIndex()));
}

void CreatorPage::resetInputsUI(std::vector<int> shownColumns) {
    shownColumns_ = std::move(shownColumns);
    showColumns(*headings);
    for (const auto& line : object().children()) showColumns(*line->child("fields"));
    showRemarks({});
}

bool CreatorPage::holdsText() const {
    const auto isFilled = [](const InputField* field) { return !field->text.empty(); };
    // Text in hidden columns counts too, although `typed` omits it.
    return std::ranges::any_of(object().getAll<InputField>(/*inactiveToo=*/true), isFilled);
}

std::vector<TypedLine> CreatorPage::typed() const {
    std::vector<TypedLine> lines(object().childCount());
    for (int line = 0; line < std::ssize(lines); ++line)
        for (const InputField* field : shownFieldsOf(line)) lines[line].push_back(field->text);
    return lines;
}

void CreatorPage::showRemarks(const std::vector<LeftOutLine>& leftOut) {
    const auto remarkOf = [this](int line) { return object().child(line)->child("remark")->get<Label>(); };
    for (int line = 0; line < object().childCount(); ++line) remarkOf(line)->text.clear();
    for (const auto& [number, why] : leftOut) remarkOf(number - 1)->text = why;
}

}  // namespace Kelvaro
