#pragma once

#include "Hostside/Scene/Component.h"

namespace Hostside {
class Label;
class TextField;
class Toggle;
}

namespace MatchGame {
class ResolveEnd;
}

namespace Tarrowby {

class CoinFlipService;

// A panel for developers in the level. It shows the chances of the coins after every turn, and can force a certain
// coin. CoinFlipService::LiveDebugIsEnabled switches it on.
class CoinFlipLiveDebug final : public Component {
public:
    // The lines that the panel shows.
    static std::string LinesOf(const CoinFlipService &service, int32_t initialMoves);

    static void Describe(TypeDescription<CoinFlipLiveDebug> type);

protected:
    void OnCreated() override;

private:
    void OnLevelLoad();
    void OnTurnEnd(MatchGame::ResolveEnd &) { Refresh(); }
    void Refresh();
    void OnApply();
    void OnClear();
    void OnHide();

    Ref<SceneObject> panel;
    Ref<Label> text;
    Ref<TextField> coinIdInput;
    Ref<Toggle> landedHeadsInput;
    int32_t initialMoves = 0;
};

}
