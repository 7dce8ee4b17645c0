#pragma once

namespace Tarrowby {

// The pages beside the map.
class IMapPages {
public:
    virtual ~IMapPages() = default;

    // Whether the player looks at a page beside the map, or has tapped its tab. What comes by itself, even news, then
    // waits until he is back on the map.
    static bool IsOnOtherPage();
    // Whether the player rests on the map, with none of the game's popups over it. The answer to a tap that had to ask
    // the servers may open only then: he may have turned to something else meanwhile.
    static bool IsPlayerStillAtTheMap();
};

}
