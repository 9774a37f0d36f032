// A small map that keeps its entries in the order in which they came.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

template <class K, class V> class OrderedMap : public std::vector<std::pair<K, V>> {
public:
    using std::vector<std::pair<K, V>>::vector;
    template <class Q> V* find(const Q& key) {
        auto entry = std::ranges::find_if(*this, [&](auto& e) { return e.first == key; });
        return entry == this->end() ? nullptr : &entry->second;
    }
    template <class Q> const V* find(const Q& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    V& operator[](const K& key) {
        if (V* found = find(key)) return *found;
        return this->emplace_back(key, V{}).second;
    }
    template <class Q> bool remove(const Q& key) {
        return std::erase_if(*this, [&](auto& e) { return e.first == key; }) > 0;
    }
};
