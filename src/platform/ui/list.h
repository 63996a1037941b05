#pragma once

#include "platform/ui/area.h"

namespace engine {

class ScrollView;

// Thousands of rows in a scroll view from as few copies of one template as there is room for. It stands on the view's
// content:
//
//     list->fill = [](Node& row, int index) { row.GetBelow<Text>()->text = names[index]; };
//     list->Show(names.size());
class List : public Component {
public:
    std::function<void(Node& row, int index)> fill;   // is given copies that have shown other rows before
    std::function<float(int index)> lengthOf;         // for rows of different length; else they are as the template is

    void SetRow(std::string path) { row = std::move(path); }   // before it shows any
    void Show(int count);
    int Count() const { return count; }
    void Refill();                  // what is in sight, when the data behind it has changed
    Node* RowAt(int index) const;   // none when it isn't in sight
    void ScrollToRow(int index, bool atOnce = true);

    void Created() override;
    void Enabled() override;
    void LateFrame() override;

private:
    void Measure();
    void Place(Node& row, int index);
    Node* TakeSpare();
    float LengthOf(int index) const { return lengthOf ? lengthOf(index) : rowSize.y; }

    std::string row;   // template
    int columns = 1;
    Vec2 spacing{16, 16};

    struct Shown {
        int index;
        Node* node;
    };
    std::vector<Shown> shown;
    std::vector<Node*> spare;
    std::vector<float> begins;   // of each line, and the end of the last
    int count = 0;
    Vec2 rowSize;
    ScrollView* view = nullptr;
    AUTHORED(Component, row, columns, spacing)
};

}   // namespace engine
