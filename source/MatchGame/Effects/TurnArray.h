#pragma once

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// A list for one firing of an effect, with room for a given number of elements. Its memory is freed as a whole when the
// next turn starts, so firings may nest and a look-ahead allocates nothing.
template <typename T>
class TurnArray {
public:
    TurnArray(const BoardModel &board, size_t room)
        : elements(static_cast<T *>(board.Memory().AllocateForTurn(room * sizeof(T)))) {}

    void push_back(const T &value) { new (elements + count++) T(value); }
    T *begin() const { return elements; }
    T *end() const { return elements + count; }
    size_t size() const { return count; }
    T &operator[](size_t index) const { return elements[index]; }

private:
    static_assert(std::is_trivially_destructible_v<T>);

    T *elements;
    size_t count = 0;
};

}
