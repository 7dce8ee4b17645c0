#pragma once

namespace Tarrowby {

// Tells whether the player is on the map itself or on a page beside it.
class IMapPages {
public:
    virtual ~IMapPages() = default;

    // Whether the player looks at a page beside the map, or has tapped its tab. Popups that he hasn't asked for then
    // wait until he is back on the map.
    static bool IsOnOtherPage();
    // Whether the player rests on the map, with none of the game's popups over it. If a tap first had to ask the
    // servers, check this before its popup opens: the player may have turned to something else.
    static bool IsPlayerStillAtTheMap();
};

}
