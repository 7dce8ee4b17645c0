#pragma once

namespace gs::rating {

// Players' ratings of things in the game.
class Rating {
public:
    virtual ~Rating() = default;
};

}
