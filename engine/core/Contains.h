/*
 * Searches a list or an array from the front, comparing with ==.
 */
#pragma once

#include <algorithm>
#include <iterator>

namespace engine {

template <class List, class Item>
bool contains(const List& list, const Item& item) {
    return std::find(std::begin(list), std::end(list), item) != std::end(list);
}

}  // namespace engine
