/*
 * Decides which level buttons carry a ticket and makes the shown tickets wiggle. Initialize asks
 * IsMarked about the level, switches the sprite on or off and, for a marked level, starts a
 * routine that plays the clip at random intervals until the next Initialize or the component's end
 * stops it. A separate component gives the ticket the theme's picture once the theme data arrives.
 */
#include "Game/LiveEvents/VillageFair/LevelButtonPrizeShopTicket.h"

#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"
#include "Game/LiveEvents/VillageFair/PrizeShopTheme.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/Services/AsyncService.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

using namespace Norvex;

bool LevelButtonPrizeShopTicket::IsMarked(int32_t levelNumber) {
    const auto *const shop = PrizeShopQuestModel::Find();
    if (!shop || !shop->IsActive())
        return false;
    const int32_t unlocked = ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->UnlockedLevel();
    const int32_t interval = shop->GetLevelButtonTicketInterval(), last = shop->LastTicketRewardLevel();
    // An interval below 1 must not reach the remainder below, where 0 would divide by zero. Levels
    // before the unlocked one get no mark.
    if (interval < 1 || levelNumber < unlocked)
        return false;
    // Marks count from the last level that gave tickets. With interval 5, count 3, unlocked level
    // 12 and last 10, the levels below 12 + 15 = 27 that qualify are 15, 20 and 25. With no such
    // level yet the base is 12 - 5 = 7, so the unlocked level 12 is marked itself, then 17 and 22.
    const int32_t base = last >= 1 ? last : unlocked - interval;
    return (levelNumber - base) % interval == 0 &&
           levelNumber < unlocked + shop->GetLevelButtonTicketCount() * interval;
}

void LevelButtonPrizeShopTicket::Initialize(int32_t levelNumber) {
    // The same button can be set up again for another level, so the old routine has to end before
    // a new one may start.
    wiggles.Stop();
    const bool isMarked = IsMarked(levelNumber);
    ticket->SetEnabled(isMarked);
    if (const auto async = Services::Async(); isMarked && async)
        wiggles = async->StartRoutine(WiggleRoutine());
}

Routine LevelButtonPrizeShopTicket::WiggleRoutine() {
    while (true) {
        // The wait comes before the first play and is drawn anew each round, so tickets set up
        // together don't wiggle in step.
        co_await WaitForSeconds(SharedRandom().NextFloat(wiggleAnimCooldownLowerBound, wiggleAnimCooldownUpperBound));
        if (const auto clips = GetComponent<ClipPlayer>())
            clips->Play();
    }
}

void LevelButtonPrizeShopTicket::Describe(TypeDescription<LevelButtonPrizeShopTicket> type) {
    using Self = LevelButtonPrizeShopTicket;
    type.Base<Component>()
        .Fields<&Self::ticket, &Self::wiggleAnimCooldownLowerBound, &Self::wiggleAnimCooldownUpperBound>();
}
DESCRIBED_TYPE(LevelButtonPrizeShopTicket, "Tarrowby.LevelButtonPrizeShopTicket")

// Gives the ticket the picture of the current theme.
class LevelButtonPrizeShopTicketThemeBinder final : public Component {
public:
    static void Describe(TypeDescription<LevelButtonPrizeShopTicketThemeBinder> type) {
        using Self = LevelButtonPrizeShopTicketThemeBinder;
        type.Base<Component>().Fields<&Self::defaultSpriteAtlas, &Self::ticketSpriteRenderer>();
    }

protected:
    void OnStart() override {
        if (const ServiceRef<IThemeService> themes; themes)
            themes->LoadThemeDataContainer<PrizeShopThemeData>(
                {this, [this](PrizeShopThemeData *theme) {
                     // Without a ticket sprite from the theme, the renderer keeps the one it has.
                     if (Sprite *const sprite = PrizeShopSprite(theme, PrizeShopSpriteId::Ticket))
                         ticketSpriteRenderer->SetSprite(sprite);
                     RegisterPrizeShopAtlas(theme, defaultSpriteAtlas);
                 }});
    }

private:
    WeakReference defaultSpriteAtlas;
    Ref<SpriteRenderer> ticketSpriteRenderer;
};
DESCRIBED_TYPE(LevelButtonPrizeShopTicketThemeBinder, "Tarrowby.LevelButtonPrizeShopTicketThemeBinder")

}
