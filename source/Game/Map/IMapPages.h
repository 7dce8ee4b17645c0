#pragma once

namespace Tarrowby {

// The pages beside the map.
class IMapPages {
public:
    virtual ~IMapPages() = default;

    // Whether the player looks at one of them, or has tapped its tab. What comes by itself, even news, then waits until
    // he is back on the map.
    static bool IsOnOtherPage();
    // Whether he rests on the map, with none of the game's popups over it. What a tap there has to ask the servers for
    // may open only then: he may have turned to something else meanwhile.
    static bool IsPlayerStillAtTheMap();
};

}
