#include "Game/Achievements/FtueModPieceGameplayModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Restarts the guide to the pieces that can be tapped.
CANVAS_TOOL(FtueModPieceGameplayDebugWidget) {
    using Guide = FtueModPieceGameplayModel;
    const auto hasGuide = [] { return FindFeature<Guide>() != nullptr; };
    page.Text([=] { return hasGuide() ? "Ftue Mod Piece Gameplay" : "Ftue Mod Piece Gameplay (model unavailable)"; });
    page.First<Guide>().Button("Reset", &Guide::Reset, {.usable = hasGuide});
}

}
