#pragma once

namespace Hostside {

// Gives loading most of each frame instead of a quarter, as long as the object exists: for a splash, where little
// moves.
class HurriedLoading {
public:
    HurriedLoading() { ++count; }
    ~HurriedLoading() { --count; }
    HurriedLoading(const HurriedLoading &) = delete;
    HurriedLoading &operator=(const HurriedLoading &) = delete;

    static bool IsOn() { return count > 0; }

private:
    static inline int count = 0;
};

}

using namespace Hostside;
