#include "platform/graphics/view.h"

#include "platform/graphics/batch.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/group.h"
#include "platform/graphics/pages.h"
#include "platform/graphics/window.h"

namespace engine {

namespace {

// All that have the same layer and order, in the order in which they were switched on; none where one has left.
struct Row {
    int depth;
    std::vector<Visual*> visuals;
    size_t empty = 0;
};

std::vector<Row> rows;   // from the back to the front
std::vector<Visual*> all;
int drawCalls = 0;

constexpr int mostOrders = 1 << 20;
int DepthOf(const Visual& visual) {
    return static_cast<int>(visual.layer) * mostOrders + std::clamp(visual.order, -mostOrders / 2, mostOrders / 2 - 1);
}

std::vector<Row>::iterator RowAt(int depth) {
    return std::lower_bound(rows.begin(), rows.end(), depth,
                            [](const Row& row, int depth) { return row.depth < depth; });
}

Group* GroupOf(const Visual& visual) {
    Node* node = visual.GetNode();
    if (dynamic_cast<const Group*>(&visual)) node = node->Parent();
    for (; node; node = node->Parent()) {
        auto* group = node->Get<Group>();
        if (group && group->IsEnabled()) return group;
    }
    return nullptr;
}

}   // namespace

void View::Join(Visual& visual) {
    all.push_back(&visual);
    visual.place = static_cast<uint32_t>(all.size());
    Take(visual);
}

void View::Leave(Visual& visual) {
    GiveUp(visual);
    all.back()->place = visual.place;
    all[visual.place - 1] = all.back();
    all.pop_back();
    visual.place = 0;
    if (visual.visible) SetSeen(visual, false);
}

void View::Take(Visual& visual) {
    visual.group = GroupOf(visual);
    if (visual.group) {
        visual.group->isStale = true;
        return;
    }
    visual.depth = DepthOf(visual);
    auto row = RowAt(visual.depth);
    if (row == rows.end() || row->depth != visual.depth) row = rows.insert(row, {visual.depth, {}});
    row->visuals.push_back(&visual);
    visual.seat = static_cast<uint32_t>(row->visuals.size());
}

void View::GiveUp(Visual& visual) {
    if (visual.group) {
        visual.group->isStale = true;
        visual.group = nullptr;
        return;
    }
    Row& row = *RowAt(visual.depth);
    row.visuals[visual.seat - 1] = nullptr;
    if (++row.empty <= row.visuals.size() / 4) return;
    std::erase(row.visuals, nullptr);
    row.empty = 0;
    for (size_t index = 0; index < row.visuals.size(); ++index)
        row.visuals[index]->seat = static_cast<uint32_t>(index + 1);
}

// The tree

void View::Departs(Node& node) { CountSeen(node.Parent(), -node.seen); }

void View::Arrives(Node& node) {
    CountSeen(node.Parent(), node.seen);
    Regroup(node);
}

void View::Regroup(Node& node) {
    if (!node.IsLive()) return;
    for (Visual* visual : node.AllBelow<Visual>(Node::Which::Active)) {
        if (!visual->place) continue;
        GiveUp(*visual);
        Take(*visual);
    }
}

void View::Reordered(Node& node) {
    for (Node* above = node.Parent(); above; above = above->Parent()) {
        if (auto* group = above->Get<Group>()) group->isStale = true;
    }
}

// Seen or not

bool View::IsInView(const Visual& visual) {
    const Matrix& world = visual.GetNode()->World();
    Box bounds = visual.Bounds();
    Vec2 half = bounds.Size() * 0.5f, middle = world * bounds.Middle();
    Vec2 reach{std::abs(world.right.x) * half.x + std::abs(world.up.x) * half.y,
               std::abs(world.right.y) * half.x + std::abs(world.up.y) * half.y};
    Vec2 edge = Camera::Size() * 0.5f + reach;
    return std::abs(middle.x) < edge.x && std::abs(middle.y) < edge.y;
}

void View::SetSeen(Visual& visual, bool seen) {
    visual.visible = seen;
    CountSeen(visual.GetNode(), seen ? 1 : -1);
}

// All counts are right before anybody is told, since who is told may change anything.
void View::CountSeen(Node* from, int change) {
    if (change == 0) return;
    std::vector<Ref<Node>> changed;
    for (Node* node = from; node; node = node->Parent()) {
        bool wasSeen = node->seen > 0;
        node->seen += change;
        if (wasSeen != (node->seen > 0) && !node->IsDoomed()) changed.push_back(node);
    }
    for (Node* node : changed) {
        for (size_t index = 0; node && index < node->Components().size(); ++index) {
            if (change > 0) node->Components()[index]->BecameVisible();
            else node->Components()[index]->BecameInvisible();
        }
    }
}

void View::TellVisible() {
    static std::vector<Ref<Visual>> changed;
    changed.clear();
    for (Visual* visual : all) {
        if (!visual->isGroup && IsInView(*visual) != visual->visible) changed.push_back(visual);
    }
    for (Visual* visual : changed) {
        if (visual && visual->IsLive()) SetSeen(*visual, !visual->visible);
    }
}

// Drawing

void View::Paint(Visual& visual, Painter& painter) {
    if (visual.alpha <= 0 || (!visual.isGroup && !visual.visible && !IsInView(visual))) return;
    Ink own{visual.color, visual.flash, visual.flashColor, visual.glow};
    own.color.alpha *= visual.alpha;
    painter.ink = own.Within(painter.ink);
    painter.place = visual.GetNode()->World();
    painter.place.origin += painter.shift;
    visual.Paint(painter);
}

void View::Draw() {
    if (!Window::BeginPicture()) return;
    for (size_t index = 0; index < all.size(); ++index) {
        Visual& visual = *all[index];
        if (visual.group || visual.depth == DepthOf(visual)) continue;
        GiveUp(visual);
        Take(visual);
    }
    Pages::Advance();
    Batch::Begin(Camera::Size());
    Painter painter;
    for (const Row& row : rows) {
        bool onCanvas = row.depth >= (static_cast<int>(DrawLayer::Canvas) - 1) * mostOrders + mostOrders / 2;
        painter.shift = onCanvas ? Vec2{} : Camera::Shake();
        for (Visual* visual : row.visuals) {
            if (!visual) continue;
            painter.ink = {};
            Paint(*visual, painter);
        }
    }
    Batch::End();
    drawCalls = Batch::CallCount();
}

int View::DrawCalls() { return drawCalls; }

std::vector<Visual*> View::OnCanvas() {
    std::vector<Visual*> found;
    for (const Row& row : rows) {
        for (Visual* visual : row.visuals) {
            if (auto* canvas = dynamic_cast<Canvas*>(visual)) canvas->List(found);
        }
    }
    return found;
}

}   // namespace engine
