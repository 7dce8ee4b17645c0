#pragma once

#include "Game/Daily/IDailyRewardService.h"

#include "Engine/Services/Services.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Counts down to the next daily reward.
class DailyRewardTimeLeftView final : public Component {
public:
    void Setup() { TryUpdateTimeText(); }
    // Counts each second from OnShow until OnHide.
    void OnShow();
    void OnHide();
    void TryUpdateTimeText();

    static void Describe(TypeDescription<DailyRewardTimeLeftView> type);

private:
    Ref<Label> timerText;
    Ref<Image> timerBackgroundImage;
    Color timerNormalBackgroundColor{1, 1, 1, 1};
    Color timerLowTimeBackgroundColor{1, 1, 1, 1};

    Norvex::ServiceRef<IDailyRewardService> dailyRewardService;
};

}
