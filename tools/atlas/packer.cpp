// Skyline rectangle packing. Rectangles are sorted by height, and each goes to the position nearest the top of the
// page; the skyline records, as steps from left to right, how far down the page is filled. What doesn't fit goes to the
// next page. Several page widths are tried, and the result with the fewest pages, then the smallest area, wins. The
// algorithm is too short to justify a dependency.

#include "packer.h"

#include <algorithm>
#include <climits>
#include <numeric>
#include <stdexcept>

namespace {

// The top edge of a page's free space, as steps from left to right.
class Skyline {
public:
    explicit Skyline(Size page) : page(page), steps{{0, 0}} {}

    // Places a rectangle as near the top as possible. Returns false if it doesn't fit.
    bool Add(Size size, Placement& placement) {
        int best = INT_MAX;
        size_t chosen = 0;
        for (size_t step = 0; step < steps.size() && steps[step].x + size.width <= page.width; ++step) {
            int y = Top(step, size.width);
            if (y + size.height > page.height || y >= best) continue;
            best = y;
            chosen = step;
        }
        if (best == INT_MAX) return false;
        placement.x = steps[chosen].x;
        placement.y = best;
        Cover(chosen, size.width, best + size.height);
        return true;
    }
    int Height() const {
        return std::max_element(steps.begin(), steps.end(), [](Step a, Step b) { return a.y < b.y; })->y;
    }

private:
    struct Step {
        int x, y;
    };
    int Top(size_t step, int width) const {
        int top = 0;
        for (int end = steps[step].x + width; step < steps.size() && steps[step].x < end; ++step) {
            top = std::max(top, steps[step].y);
        }
        return top;
    }
    void Cover(size_t step, int width, int y) {
        int start = steps[step].x, end = start + width, last = steps[step].y;
        size_t next = step;
        for (; next < steps.size() && steps[next].x < end; ++next) last = steps[next].y;
        bool splitsStep = next < steps.size() ? steps[next].x > end : end < page.width;
        steps.erase(steps.begin() + step, steps.begin() + next);
        if (splitsStep) steps.insert(steps.begin() + step, {end, last});
        steps.insert(steps.begin() + step, {start, y});
    }

    Size page;
    std::vector<Step> steps;
};

// Packs into pages of one width, each only as high as its content needs.
Packing PackPages(const std::vector<Size>& sizes, std::vector<size_t> order, Size page) {
    Packing packing{.placements = std::vector<Placement>(sizes.size())};
    while (!order.empty()) {
        Skyline skyline(page);
        std::vector<size_t> remaining;
        for (size_t index : order) {
            Placement& placement = packing.placements[index];
            placement.page = static_cast<int>(packing.pages.size());
            if (!skyline.Add(sizes[index], placement)) remaining.push_back(index);
        }
        if (remaining.size() == order.size()) throw std::runtime_error("an image is larger than a page");
        packing.pages.push_back({page.width, (skyline.Height() + 3) / 4 * 4});
        order = std::move(remaining);
    }
    return packing;
}

long TotalArea(const Packing& packing) {
    long area = 0;
    for (Size page : packing.pages) area += long(page.width) * page.height;
    return area;
}

}   // namespace

Packing Pack(const std::vector<Size>& sizes, int maxSize) {
    std::vector<size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
        return std::pair(sizes[a].height, sizes[a].width) > std::pair(sizes[b].height, sizes[b].width);
    });
    int widest = 0;
    for (Size size : sizes) widest = std::max(widest, size.width);
    Packing best;
    for (int width = maxSize; width >= std::max(widest, maxSize / 16); width -= maxSize / 32) {
        Packing packing = PackPages(sizes, order, {width, maxSize});
        bool better = packing.pages.size() == best.pages.size() && TotalArea(packing) < TotalArea(best);
        if (best.pages.empty() || packing.pages.size() < best.pages.size() || better) best = std::move(packing);
    }
    return best;
}
