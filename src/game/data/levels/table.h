#pragma once

#include <map>
#include <utility>
#include <vector>

// Records under their keys, in the order in which they came. References to records last until one is added or removed.
template <class Key, class Record>
class Table {
public:
    // None if there is no such record.
    const Record* Find(const Key& key) const {
        auto found = places.find(key);
        return found == places.end() ? nullptr : &rows[found->second].second;
    }
    bool Has(const Key& key) const { return places.contains(key); }

    // False, and nothing changes, if the key is taken.
    bool Add(const Key& key, Record record) {
        if (!places.emplace(key, rows.size()).second) return false;
        rows.emplace_back(key, std::move(record));
        return true;
    }
    // In the place of the record that had the key, or behind all others.
    void Put(const Key& key, Record record) {
        auto found = places.find(key);
        if (found == places.end()) Add(key, std::move(record));
        else rows[found->second].second = std::move(record);
    }
    bool Remove(const Key& key) {
        auto found = places.find(key);
        if (found == places.end()) return false;
        size_t place = found->second;
        rows.erase(rows.begin() + static_cast<std::ptrdiff_t>(place));
        places.erase(found);
        for (auto& [_, other] : places) other -= other > place;
        return true;
    }

    size_t size() const { return rows.size(); }
    bool empty() const { return rows.empty(); }
    // Pairs of key and record.
    auto begin() const { return rows.begin(); }
    auto end() const { return rows.end(); }

private:
    std::vector<std::pair<Key, Record>> rows;
    std::map<Key, size_t> places;
};
