#include "wordgames/creator/CreatorPage.h"

#include <numeric>

#include "app/localization/Worded.h"
#include "engine/core/Contains.h"
#include "engine/text/Label.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CreatorPage);

void CreatorPage::onCreate() {
    constexpr int linesAtFirst = 3;
    shownColumns_.resize(columns.size());
    std::iota(shownColumns_.begin(), shownColumns_.end(), 0);
    for (int i = 0; i < linesAtFirst; ++i) addMoreLines();
}

int CreatorPage::shownLineCount() const {
    return int(std::ranges::count_if(object().children(), [](const auto& line) { return line->isActive(); }));
}

std::vector<InputField*> CreatorPage::shownFieldsOf(int line) const {
    std::vector<InputField*> fields;
    for (const int column : shownColumns_)
        fields.push_back(
            object().child(line)->child("fields")->child(column)->getBelow<InputField>(/*inactiveToo=*/true));
    return fields;
}

void CreatorPage::addMoreLines() {
    if (SceneObject* hidden = object().child(shownLineCount()))
        hidden->show();
    else if (object().childCount() < mostLines)
        makeLine();
}

void CreatorPage::makeLine() {
    SceneObject& line = lineTemplate->make(&object());
    const int number = object().childCount();
    line.name = "line" + std::to_string(number);
    line.child("number")->get<Label>()->text = std::to_string(number);
    for (std::size_t column = 0; column < columns.size(); ++column) {
        SceneObject& made = fieldTemplate->make(line.child("fields"));
        made.name = "field" + std::to_string(column + 1);
        auto& field = *made.getBelow<InputField>(/*inactiveToo=*/true);
        field.placeholder->text = worded(columnKeys.at(column), columns[column]);
        if (columns.size() == 1)
            field.onSubmitted.connect(*this, [this, number](InputField*) { goToLine(number); });
    }
    showColumns(line);
}

/// A list of words is typed with the return key alone.
void CreatorPage::goToLine(int line) {
    if (line == shownLineCount()) addMoreLines();
    if (line < shownLineCount()) shownFieldsOf(line).front()->select();
}

void CreatorPage::showColumns(SceneObject& line) const {
    for (const auto& field : line.child("fields")->children())
        field->setActive(contains(shownColumns_, field->siblingIndex()));
}

void CreatorPage::resetInputsUI(std::vector<int> shownColumns) {
    shownColumns_ = std::move(shownColumns);
    for (const auto& line : object().children()) {
        line->hide();
        showColumns(*line);
    }
    addMoreLines();
    showRemarks({});
}

std::vector<TypedLine> CreatorPage::typed() const {
    std::vector<TypedLine> lines(shownLineCount());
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
