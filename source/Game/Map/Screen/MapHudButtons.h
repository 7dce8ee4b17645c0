#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Canvas/PointerEvent.h"

// Each turns a tap on the map's screen into a request to the game's flow.
namespace Tarrowby {

// Whatever is blocked, and in any state of the flow.
class PlayHudButton final : public Norvex::CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<PlayHudButton> type);
};

// To the store, unless input is blocked.
class CoinsButton final : public Norvex::CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<CoinsButton> type);
};

// The same for hearts. Where the player has none, the campaigns come first.
class HeartsButton final : public Norvex::CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<HeartsButton> type);

private:
    void OpenLivesStore();
};

}
