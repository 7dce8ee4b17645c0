/*
 * Small helpers that create, look up or overwrite entries in lists and maps, and pass the
 * splitting of lists on to ListUtility.
 */
#pragma once

#include "Engine/Utilities/ListUtility.h"

#include <optional>

namespace Norvex {

struct CollectionUtility {
    template <typename T>
    static void CreateOrClearList(std::optional<std::vector<T>> &list) {
        // Clearing a vector keeps its allocated memory for the next filling.
        if (list)
            list->clear();
        else
            list.emplace();
    }

    template <typename Map>
    static typename Map::mapped_type &GetOrAddDefaultValue(Map &dictionary, const typename Map::key_type &key,
                                                           const typename Map::mapped_type &defaultValue) {
        // An existing entry wins: if the key already holds 5, a default of 0 is ignored and 5 is
        // returned. The result is a reference, so writing to it changes the map.
        return dictionary.try_emplace(key, defaultValue).first->second;
    }
    template <typename Map>
    static void SetOrAddValue(Map &dictionary, const typename Map::key_type &key, typename Map::mapped_type value) {
        // Unlike GetOrAddDefaultValue, this replaces an existing value.
        dictionary.insert_or_assign(key, std::move(value));
    }

    // Splits 10 items in 3 chunks into 4, 4 and 2.
    template <typename T>
    static std::vector<std::vector<T>> GenerateChunkedList(const std::vector<T> &list, int32_t numberOfChunks) {
        return ListUtility::SplitChunkedList(list, numberOfChunks);
    }
    template <typename T>
    static std::vector<std::vector<T>> GenerateBalancedChunkedList(const std::vector<T> &list, int32_t chunkSize) {
        return ListUtility::BalancedChunkedList(list, chunkSize);
    }
};

}
