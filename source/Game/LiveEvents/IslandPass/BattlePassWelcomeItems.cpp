/*
 * Shows the pass on the welcome screen in two forms: a tile with a progress bar, and a banner with
 * the season's picture, title and a text that depends on the pass's state. Both extend Bind and
 * call the base class first. The banner keeps its theme between binds in themeData; a theme change
 * empties it, so that the next Bind loads the theme again.
 */
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/LiveEvents/IslandPass/BattlePassProgressBar.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"
#include "Game/Themes/ThemedImage.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The pass's tile on the welcome screen, with a progress bar.

class BattlePassWelcomeEventItem final : public WelcomeEventItem {
public:
    void Bind() override {
        WelcomeEventItem::Bind();
        const auto *pass = ModelAs<BattlePassMainQuestModel>();
        // Either may be missing: the model can be of another type, and the tile can do without a
        // bar.
        if (pass && progressBar)
            progressBar->Setup(*pass);
    }

    static void Describe(TypeDescription<BattlePassWelcomeEventItem> type) {
        type.Base<WelcomeEventItem>().Fields<&BattlePassWelcomeEventItem::progressBar>();
    }

private:
    Ref<BattlePassProgressBar> progressBar;
};
DESCRIBED_TYPE(BattlePassWelcomeEventItem, "Tarrowby.BattlePassWelcomeEventItem")

// The pass's banner on the welcome screen, in the season's look.
class WelcomeFeaturedBattlePass final : public WelcomeFeaturedEventQuestComponentBinder {
    using Self = WelcomeFeaturedBattlePass;

public:
    void Bind() override {
        WelcomeFeaturedEventQuestComponentBinder::Bind();
        if (themeData)
            return ShowTheme();
        if (themes)
            themes->LoadThemeDataContainer<PastryPassThemeData>({this, [this](PastryPassThemeData *container) {
                                                                     // A null container is stored too; ShowTheme then
                                                                     // leaves the banner as it is, and the next Bind asks
                                                                     // again.
                                                                     themeData = container;
                                                                     ShowTheme();
                                                                 }});
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedEventQuestComponentBinder>()
            .Fields<&Self::themedImage, &Self::titleText, &Self::defaultTextKey, &Self::premiumTextKey,
                    &Self::finishedTextKey>();
    }

protected:
    void OnCreated() override {
        WelcomeFeaturedEventQuestComponentBinder::OnCreated();
        // Only drops the stored theme and redraws nothing here, so the picture and title stay
        // until a new theme is shown.
        if (themes)
            themes->OnThemeDataChanged.Add({this, [this](bool) { themeData = nullptr; }});
    }

private:
    void BindDescriptionText() override { LabelTextUtility::SetKey(eventDescription, TextKey()); }

    // When all tiers have been reached, the text depends on whether there is still something to buy or to claim.
    const std::string &TextKey() const {
        const auto *pass = ModelAs<IBattlePassMainQuestModel>();
        // The null check must come first, since the other calls go through the pointer.
        if (!pass || !pass->IsActive() || !pass->IsQuestValid() || !pass->IsCompleted())
            return defaultTextKey;
        // Asked before the claims: a completed pass without the paid track shows the premium text
        // even with rewards still waiting. Once it is unlocked, waiting rewards bring back the
        // default text, and only a pass with nothing left to claim gets the finished one.
        if (!pass->PassUnlocked())
            return premiumTextKey;
        return pass->HasUnclaimedReward() ? defaultTextKey : finishedTextKey;
    }

    void ShowTheme() {
        if (!themeData)
            return;
        themedImage.BindSprite(themeData->welcomeFeaturedBanner.Get());
        LabelTextUtility::SetKey(titleText, themeData->eventTitle);
    }

    ThemedImage themedImage;
    Ref<Label> titleText;
    std::string defaultTextKey = "battle_pass_welcome_featured_default";
    std::string premiumTextKey = "battle_pass_welcome_featured_premium";
    std::string finishedTextKey = "battle_pass_welcome_featured_finished";

    ServiceRef<IThemeService> themes;
    Ref<PastryPassThemeData> themeData;
};
DESCRIBED_TYPE(WelcomeFeaturedBattlePass, "Tarrowby.WelcomeFeaturedBattlePass")

}
