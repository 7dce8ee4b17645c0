#pragma once

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// A list that an effect needs while it fires, with room for a given number of elements. The memory is the board's own,
// and is only used again in the next turn. So effects can fire others meanwhile, and a look-ahead allocates nothing.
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
