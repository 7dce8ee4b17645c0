#include "Game/Map/Worlds/IslandHudController.h"

#include "Game/Events/HudEvents.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using Norvex::Services;

void IslandHudController::OnCreated() {
    Services::Event()->AddEventHandler<IslandHudUnlockEvent>(this, &IslandHudController::OnIslandHudUnlockEvent);
}

void IslandHudController::OnIslandHudUnlockEvent(IslandHudUnlockEvent &event) {
    // For each IslandCanvasState, the clips of the HUD and of the unlocking effect.
    static constexpr std::pair<std::string_view, std::string_view> clips[] = {
        {"IslandCanvas_Ani_BottomHud_Show", ""},
        {"IslandCanvas_Ani_BottomHud_Hide", "Island_Unlock_Fx_Hide"},
        {"IslandCanvas_Ani_BottomHud_TransIn", "Island_Unlock_Fx_TransIn"}};
    const auto state = static_cast<size_t>(event.PlayState);
    if (state >= std::size(clips))
        return;
    const auto [hud, effect] = clips[state];
    if (_bottomHudAnimation)
        _bottomHudAnimation->Play(hud);
    if (_unlockFxAnimation && !effect.empty())
        _unlockFxAnimation->Play(effect);
}

int32_t IslandCanvasTypeResolver::GetIslandCanvasViewTypeForVersion(int32_t version) {
    if (version == 2)
        return CanvasViewType::ISLAND_CANVAS_V2;
    if (version != 1)
        Services::GetLogger<IslandCanvasTypeResolver>().Warn("Unsupported IslandCanvas version {0}", version);
    return CanvasViewType::ISLAND_CANVAS;
}

void IslandHudController::Describe(TypeDescription<IslandHudController> type) {
    type.Base<Component>()
        .Fields<&IslandHudController::_bottomHudAnimation, &IslandHudController::_unlockFxAnimation>();
}
DESCRIBED_TYPE(IslandHudController, "Tarrowby.IslandHudController")

}
