/*
 * Gives two items of the welcome screen, a plain event item and a featured event, the look that
 * the current theme sets for the prize shop. Every themed override hands its work to
 * WithPrizeShopTheme as a callback, which gets the theme's data or null. The callback then either
 * applies the theme's sprite or text, or calls the base class's own version of the same method.
 * The description is the exception: it comes from the shop's model instead of the theme.
 */
#include "Game/LiveEvents/VillageFair/IPrizeShopQuestModel.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/MapThemeData.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

using namespace Norvex;

// Calls 'show' with what the current theme sets for the welcome screen, or with null if there is none.

static void WithPrizeShopTheme(Target &item, const std::function<void(const WelcomeScreenThemeData *)> &show) {
    // The service decides when to run 'show', so work that depends on the theme belongs inside the
    // callback and not after the call. Without the service, 'show' runs at once.
    if (const ServiceRef<IThemeService> themes; themes)
        themes->LoadThemeDataContainer<WelcomeScreenThemeData>({&item, show});
    else
        show(nullptr);
}

class PrizeShopEventItem final : public WelcomeEventItem {
public:
    static void Describe(TypeDescription<PrizeShopEventItem> type) { type.Base<WelcomeEventItem>(); }

private:
    void BindBackgroundSprite() override {
        WithPrizeShopTheme(*this, [this](const WelcomeScreenThemeData *theme) {
            // A theme without a banner sprite is treated like no theme at all: the base class
            // binds its own background, and the Switch below is skipped.
            if (!theme || !theme->PrizeShopEventBannerSprite)
                return WelcomeEventItem::BindBackgroundSprite();
            if (backgroundImage)
                backgroundImage->SetSprite(theme->PrizeShopEventBannerSprite.Get());
            Switch(backgroundImage, true);
        });
    }
    void BindTitleText() override {
        WithPrizeShopTheme(*this, [this](const WelcomeScreenThemeData *theme) {
            if (theme)
                ShowText(eventTitle, Services::Translation()->Translate(theme->PrizeShopTitleText));
            else
                WelcomeEventItem::BindTitleText();
        });
    }
};
DESCRIBED_TYPE(PrizeShopEventItem, "Tarrowby.PrizeShopEventItem")

class WelcomeFeaturedPrizeShopEvent final : public WelcomeFeaturedEvent {
public:
    void Setup(WelcomeFeaturedItemLayout &layout) override {
        WelcomeFeaturedEvent::Setup(layout);
        // Asks for the model that BindDescriptionText reads later through ModelAs.
        RequireModel<IPrizeShopQuestModel>();
    }

    static void Describe(TypeDescription<WelcomeFeaturedPrizeShopEvent> type) { type.Base<WelcomeFeaturedEvent>(); }

private:
    void BindTitleText() override {
        WithPrizeShopTheme(*this, [this](const WelcomeScreenThemeData *theme) {
            // Without a theme, the base class is asked for its title only while there is a layout.
            // With neither, the title stays as it is.
            if (theme)
                LabelTextUtility::SetKey(eventTitle, theme->PrizeShopTitleText);
            else if (EventLayout())
                WelcomeFeaturedEvent::BindTitleText();
        });
    }
    void BindForegroundImage() override {
        WithPrizeShopTheme(*this, [this](const WelcomeScreenThemeData *theme) {
            // The theme, its sprite and the image must all be there. If one is missing, the base
            // class's image is used, again only with a layout.
            if (theme && theme->PrizeShopFeaturedSprite && eventImage) {
                eventImage->SetSprite(theme->PrizeShopFeaturedSprite.Get());
                eventImage->SetEnabled(true);
            } else if (EventLayout())
                WelcomeFeaturedEvent::BindForegroundImage();
        });
    }
    // Also names the last day of the shop, in the player's time zone.
    void BindDescriptionText() override {
        const auto *shop = ModelAs<IPrizeShopQuestModel>();
        if (!shop)
            return WelcomeFeaturedEvent::BindDescriptionText();
        const DateTime end = shop->GetEndDate();
        // From this limit on, the shop counts as having no end, so a text without a date is shown.
        // Otherwise the translation gets the month first and then the day, and its placeholders
        // must follow that order.
        if (shop->TimeLeft() >= millisecondsWithoutEnd)
            LabelTextUtility::SetKey(eventDescription, "village_fair_on_win");
        else
            LabelTextUtility::SetText(eventDescription, Services::Translation()->Translate(
                                                            EventLayout()->descriptionTextKey, end.Month(), end.Day()));
    }
};
DESCRIBED_TYPE(WelcomeFeaturedPrizeShopEvent, "Tarrowby.WelcomeFeaturedPrizeShopEvent")

}
