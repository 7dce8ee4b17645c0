#pragma once

#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The title bar of all popups of "The last baker". Shows the current step as a day, and the time left of it.
class BattleLeaderboardGemTitleBar final : public Component {
public:
    void Initialize(IBattleLeaderboardGemModel &model);
    void Cleanup();

    static void Describe(TypeDescription<BattleLeaderboardGemTitleBar> type);

private:
    void HandleOnSecond();
    std::string TimerText() const;

    Ref<Label> timerLabel;
    // May be missing.
    Ref<SceneObject> stepMarkerContainer;
    Ref<Label> stepMarkerLabel;
    Ref<Image> bgImage;
    Color normalColor, lowTimeColor;

    Ref<IBattleLeaderboardGemModel> battleLeaderboardGemModel;
    Ref<Norvex::ILowTimeProvider> lowTimeProvider;
};

}
