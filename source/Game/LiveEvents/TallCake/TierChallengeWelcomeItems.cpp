/*
 * Makes the baking challenge reachable from the welcome screen, as an event item and as a featured
 * event. Both look up the feature when tapped, close the popup and call the feature's Show. Which
 * of the challenge's quests is displayed is left to a validator.
 */
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/LiveEvents/TallCake/TierChallengeFeature.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// What the baking challenge shows on the welcome screen. A tap leads into its world.

class TierChallengeEventItem final : public WelcomeEventItem {
public:
    void OnPointerClick(PointerEvent &) override {
        TierChallengeFeature *challenge = TierChallengeFeature::FindReady();
        // All conditions are checked before the popup closes, so a tap after the time has run out,
        // or before the feature is ready, leaves the screen as it is.
        if (!EventModel() || EventModel()->TimeLeft() <= 0 || !challenge)
            return;
        CloseCurrentPopUpOnPointerClick();
        challenge->Show();
    }

    static void Describe(TypeDescription<TierChallengeEventItem> type) { type.Base<WelcomeEventItem>(); }
};
DESCRIBED_TYPE(TierChallengeEventItem, "Tarrowby.TierChallengeEventItem")

class WelcomeFeaturedBakingChallenge final : public WelcomeFeaturedEventQuestComponentBinder {
public:
    void OnPointerClick(PointerEvent &) override {
        const auto *optIn = ModelAs<ITierChallengeOptInQuestModel>();
        TierChallengeFeature *challenge = TierChallengeFeature::FindReady();
        // Unlike the item above, this needs the model to be the opt-in quest. A time left of
        // exactly 0 already counts as over.
        if (!optIn || optIn->TimeLeft() <= 0 || !challenge)
            return;
        CloseCurrentPopup();
        challenge->Show();
    }

    static void Describe(TypeDescription<WelcomeFeaturedBakingChallenge> type) {
        type.Base<WelcomeFeaturedEventQuestComponentBinder>();
    }

private:
    // Hands over the model only if it is the opt-in quest, and null for any other, the main quest
    // included.
    IBaseQuestModel *QuestForComponents() const override {
        return ModelAs<ITierChallengeOptInQuestModel>() ? ModelAs<IBaseQuestModel>() : nullptr;
    }
};
DESCRIBED_TYPE(WelcomeFeaturedBakingChallenge, "Tarrowby.WelcomeFeaturedBakingChallenge")

// Shows one of the challenge's two quests on the welcome screen. The component's validator decides which.
class TierChallengeWelcomeEventComponent final : public ValidatorWelcomeEventComponent {
public:
    static void Describe(TypeDescription<TierChallengeWelcomeEventComponent> type) {
        type.Base<ValidatorWelcomeEventComponent>();
    }
};
DESCRIBED_TYPE(TierChallengeWelcomeEventComponent, "Tarrowby.TierChallengeWelcomeEventComponent")

}
