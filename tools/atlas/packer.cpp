#include "packer.h"

#include <algorithm>
#include <climits>
#include <numeric>
#include <stdexcept>

namespace {

// The upper edge of what is still free on a page, as steps from left to right.
class Skyline {
public:
    explicit Skyline(Size page) : page(page), steps{{0, 0}} {}

    // Puts a rectangle where its lower edge ends up highest on the page.
    bool Add(Size size, Place& place) {
        int best = INT_MAX;
        size_t chosen = 0;
        for (size_t step = 0; step < steps.size() && steps[step].x + size.width <= page.width; ++step) {
            int y = Top(step, size.width);
            if (y + size.height > page.height || y >= best) continue;
            best = y;
            chosen = step;
        }
        if (best == INT_MAX) return false;
        place.x = steps[chosen].x;
        place.y = best;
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
        bool cut = next < steps.size() ? steps[next].x > end : end < page.width;
        steps.erase(steps.begin() + step, steps.begin() + next);
        if (cut) steps.insert(steps.begin() + step, {end, last});
        steps.insert(steps.begin() + step, {start, y});
    }

    Size page;
    std::vector<Step> steps;
};

// Pages of one width, each as high as its content needs.
Packing PackPages(const std::vector<Size>& sizes, std::vector<size_t> order, Size page) {
    Packing packing{.places = std::vector<Place>(sizes.size())};
    while (!order.empty()) {
        Skyline skyline(page);
        std::vector<size_t> left;
        for (size_t index : order) {
            Place& place = packing.places[index];
            place.page = static_cast<int>(packing.pages.size());
            if (!skyline.Add(sizes[index], place)) left.push_back(index);
        }
        if (left.size() == order.size()) throw std::runtime_error("a picture is larger than a page");
        packing.pages.push_back({page.width, (skyline.Height() + 3) / 4 * 4});
        order = std::move(left);
    }
    return packing;
}

long Area(const Packing& packing) {
    long area = 0;
    for (Size page : packing.pages) area += long(page.width) * page.height;
    return area;
}

}   // namespace

Packing Pack(const std::vector<Size>& sizes, int side) {
    std::vector<size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
        return std::pair(sizes[a].height, sizes[a].width) > std::pair(sizes[b].height, sizes[b].width);
    });
    int widest = 0;
    for (Size size : sizes) widest = std::max(widest, size.width);
    Packing best;
    for (int width = side; width >= std::max(widest, side / 16); width -= side / 32) {
        Packing packing = PackPages(sizes, order, {width, side});
        bool better = packing.pages.size() == best.pages.size() && Area(packing) < Area(best);
        if (best.pages.empty() || packing.pages.size() < best.pages.size() || better) best = std::move(packing);
    }
    return best;
}
