#pragma once

#include "platform/ui/area.h"

namespace engine {

class ScrollView;

// Virtualized list: shows thousands of rows by recycling only as many instances of the row prefab as are visible. Add
// it to a scroll view's content node.
//
//     list->fillRow = [](Node& row, int index) { row.GetInChildren<Text>()->text = names[index]; };
//     list->SetCount(names.size());
class List : public Component {
public:
    std::function<void(Node& row, int index)> fill;   // the node may be recycled from another row
    std::function<float(int index)> lengthOf;         // optional; defaults to the prefab's height

    void SetRow(std::string path) { row = std::move(path); }   // call before the first SetCount
    void Show(int count);
    int Count() const { return count; }
    void Refill();                  // refills the visible rows after their data changed
    Node* RowAt(int index) const;   // null if the row isn't visible
    void ScrollToRow(int index, bool instant = true);

    void Created() override;
    void Enabled() override;
    void LateFrame() override;

private:
    void Measure();
    void Place(Node& row, int index);
    Node* TakeSpare();
    float LengthOf(int index) const { return lengthOf ? lengthOf(index) : rowSize.y; }

    std::string row;   // prefab path
    int columns = 1;
    Vec2 spacing{16, 16};

    struct Shown {
        int index;
        Node* node;
    };
    std::vector<Shown> shown;
    std::vector<Node*> spare;
    std::vector<float> begins;   // start of each line, then the end of the last
    int count = 0;
    Vec2 rowSize;
    ScrollView* view = nullptr;
    AUTHORED(Component, row, columns, spacing)
};

}   // namespace engine
