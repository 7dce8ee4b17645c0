#pragma once

namespace Tarrowby {

// The pages beside the map.
class IMapPages {
public:
    virtual ~IMapPages() = default;

    // Whether the player looks at one of them. What comes by itself, even news, then waits until he is back on the map.
    static bool IsOnOtherPage();
};

}
