#pragma once

namespace Tarrowby {

// The pages beside the map.
class IMapPages {
public:
    virtual ~IMapPages() = default;

    // Whether the player looks at one of them. What comes by itself there, even news, waits for the next time that the
    // map arrives.
    static bool IsOnOtherPage();
};

}
