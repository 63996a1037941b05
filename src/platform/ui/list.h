#pragma once

#include "platform/ui/layout.h"

namespace engine {

class ScrollView;

// Virtualized list: shows thousands of rows by recycling only as many instances of the row prefab as are visible. Add
// it to a scroll view's content node.
//
//     list->fillRow = [](Node& row, int index) { row.GetInChildren<Text>()->text = names[index]; };
//     list->SetCount(names.size());
class List : public Component {
public:
    std::function<void(Node& row, int index)> fillRow;   // the node may be recycled from another row
    std::function<float(int index)> rowHeight;           // optional; defaults to the prefab's height

    void SetCount(int count);
    // These two keep the visible rows as they are, and where they are.
    void Append(int rows);
    void RemoveFirst(int rows);
    int Count() const { return count; }
    void Refill();                  // refills the visible rows after their data changed
    Node* RowAt(int index) const;   // null if the row isn't visible
    struct Range {
        int begin = 0, end = 0;
    };
    Range VisibleRange() const;   // the rows that are at least partly in view
    void ScrollToRow(int index, bool instant = true) { ScrollToRow(index, Alignment::Center, instant); }
    enum class Alignment : uint8_t { Start, Center, End };   // of the row in the view
    void ScrollToRow(int index, Alignment alignment, bool instant = true);

    void OnCreate() override;
    void OnEnable() override;
    void LateUpdate() override;

private:
    void Measure();
    void PositionRow(Node& row, int index);
    Node* AcquireRow();
    float RowHeight(int index) const { return rowHeight ? rowHeight(index) : rowSize.y; }

    Optional<PrefabPath> row;   // prefab path
    int columns = 1;
    Vec2 spacing{16, 16};

    struct VisibleRow {
        int index;
        Node* node;
    };
    std::vector<VisibleRow> visibleRows;
    std::vector<Node*> spareRows;
    std::vector<float> lineOffsets;   // start of each line, then the end of the last
    int count = 0;
    Vec2 rowSize;
    ScrollView* view = nullptr;
    PROPERTIES(Component, row, columns, spacing)
};

}   // namespace engine
