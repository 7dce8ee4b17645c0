/*
 * Shows the event's remaining time and updates it through the SecondTicker for as long as the
 * event runs. Initialize() starts this only if the achievement model is one of these gifts.
 * UpdateText() then looks the model up anew at each call, and takes itself off the ticker and
 * hides the badge once the model is gone or inactive.
 */
#include "Game/Map/Badges/ModelBadges.h"
#include "Game/Retention/IRetentionModels.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows how long the gifts for a returning player last. Hidden while the gifts' model has SuppressBadge set.
class LapsedUserAchievementBadge final : public BaseAchievementBadge {
public:
    static void Describe(TypeDescription<LapsedUserAchievementBadge> type) {
        type.Base<BaseAchievementBadge>().Fields<&LapsedUserAchievementBadge::timerText>();
    }

protected:
    void Initialize() override {
        BaseAchievementBadge::Initialize();
        if (!Gifts())
            return;
        UpdateText();
        Norvex::SecondTicker::Follow({this, &LapsedUserAchievementBadge::UpdateText});
    }

private:
    ILapsedUserAchievementModel *Gifts() const {
        return dynamic_cast<ILapsedUserAchievementModel *>(AchievementModel());
    }
    void UpdateText() {
        const ILapsedUserAchievementModel *gifts = Gifts();
        if (!gifts || !gifts->IsActive()) {
            Norvex::SecondTicker::Leave({this, &LapsedUserAchievementBadge::UpdateText});
            return Host()->SetActive(false);
        }
        // A suppressed badge stays on the ticker, so it appears by itself if the setting is lifted
        // during the event.
        Host()->SetActive(!gifts->SuppressBadge());
        timerText->SetText(Norvex::TimeFormat::SecondsToHumanReadable(gifts->EventTimeLeft()));
    }

    Ref<Label> timerText;
};
DESCRIBED_TYPE(LapsedUserAchievementBadge, "Tarrowby.LapsedUserAchievementBadge")

}
