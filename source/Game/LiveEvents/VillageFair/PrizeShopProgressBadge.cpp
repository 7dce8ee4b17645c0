/*
 * Shows on a progress badge how many tickets the shop gives for the current attempt, with a
 * picture from the theme. Refresh writes the number into the label, and GetTicketCount reads it
 * back from there, so the count is only as fresh as the last Refresh. The checks for showing
 * progress first ask the shop whether a win would bring tickets and then apply the rules of the
 * base class.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/VillageFair/IPrizeShopQuestModel.h"
#include "Game/LiveEvents/VillageFair/PrizeShopTheme.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows the tickets that a win brings at this attempt.
class PrizeShopProgressBadge final : public BaseQuestProgressBadge, public IPrizeShopProgressBadge {
public:
    // A text that isn't a whole number, such as an empty one, counts as 0.
    int32_t GetTicketCount() const override { return TryConvert<int32_t>(Value(progressText->Text())).value_or(0); }
    void Refresh() override {
        if (const auto *shop = ModelAs<IPrizeShopQuestModel>())
            progressText->SetText(ToText(shop->GetNumTicketsForAttempt(shop->CurrentAttempt())));
        // Wear gets the theme's data through this callback. Without a theme service the badge
        // keeps its present picture.
        if (const Norvex::ServiceRef<IThemeService> themes; themes)
            themes->LoadThemeDataContainer(Delegate(this, &PrizeShopProgressBadge::Wear));
    }

    static void Describe(TypeDescription<PrizeShopProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>()
            .Fields<&PrizeShopProgressBadge::progressText, &PrizeShopProgressBadge::ticketImage,
                    &PrizeShopProgressBadge::defaultSpriteAtlas>();
    }

protected:
    // Before the game, the badge follows the same rule as after a win.
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }
    bool CanShowWinProgress(Norvex::IEventModel &model) override {
        const auto *shop = dynamic_cast<const IPrizeShopQuestModel *>(&model);
        return shop && shop->WillBringTickets() && BaseQuestProgressBadge::CanShowWinProgress(model);
    }
    bool CanShowLoseProgress(Norvex::IEventModel &model) override {
        const auto *shop = dynamic_cast<const IPrizeShopQuestModel *>(&model);
        // Beyond the rule for a win, a loss is shown only if the shop says that the attempt has
        // cost progress.
        return shop && shop->WillBringTickets() && shop->CanLoseProgress() &&
               BaseQuestProgressBadge::CanShowLoseProgress(model);
    }

private:
    void Wear(PrizeShopThemeData *theme) {
        ticketImage.BindSprite(PrizeShopSprite(theme, PrizeShopSpriteId::TicketBadge));
        RegisterPrizeShopAtlas(theme, defaultSpriteAtlas);
    }

    Ref<Label> progressText;
    ThemedImage ticketImage;
    WeakReference defaultSpriteAtlas;
};
DESCRIBED_TYPE(PrizeShopProgressBadge, "Tarrowby.PrizeShopProgressBadge")

}
