#pragma once

#include <cstddef>
#include <map>
#include <utility>
#include <vector>

// A map that iterates in insertion order. Adding or removing a record invalidates references.
template <class Key, class Record>
class Table {
public:
    // Returns null if the key is missing.
    const Record* Find(const Key& key) const {
        auto found = indices.find(key);
        return found == indices.end() ? nullptr : &rows[found->second].second;
    }
    bool Has(const Key& key) const { return indices.contains(key); }

    // Returns false and does nothing if the key already exists.
    bool Add(const Key& key, Record record) {
        if (!indices.emplace(key, rows.size()).second) return false;
        rows.emplace_back(key, std::move(record));
        return true;
    }
    // Replaces the record with this key, or appends it.
    void Put(const Key& key, Record record) {
        auto found = indices.find(key);
        if (found == indices.end()) Add(key, std::move(record));
        else rows[found->second].second = std::move(record);
    }
    bool Remove(const Key& key) {
        auto found = indices.find(key);
        if (found == indices.end()) return false;
        size_t index = found->second;
        rows.erase(rows.begin() + static_cast<std::ptrdiff_t>(index));
        indices.erase(found);
        for (auto& [_, other] : indices) other -= other > index;
        return true;
    }

    size_t size() const { return rows.size(); }
    bool empty() const { return rows.empty(); }
    // Iterates over (key, record) pairs.
    auto begin() const { return rows.begin(); }
    auto end() const { return rows.end(); }

private:
    std::vector<std::pair<Key, Record>> rows;
    std::map<Key, size_t> indices;
};
