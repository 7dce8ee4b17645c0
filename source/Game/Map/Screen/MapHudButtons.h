#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Canvas/PointerEvent.h"

// Buttons that turn taps on the map's screen into requests to the game's flow.
namespace Tarrowby {

// Requests a level, even if input is blocked, and whatever state the game's flow is in.
class PlayHudButton final : public Norvex::CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<PlayHudButton> type);
};

// Leads to the store, unless input is blocked.
class CoinsButton final : public Norvex::CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<CoinsButton> type);
};

// Leads to the store for hearts, unless input is blocked. For a player without hearts, campaigns may show something
// first.
class HeartsButton final : public Norvex::CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<HeartsButton> type);

private:
    void OpenLivesStore();
};

}
