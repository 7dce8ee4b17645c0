/*
 * Puts the theme's title, texts and pictures for a collection quest on two welcome screen items,
 * and falls back to the base class's binding where the theme has nothing for the quest's variant.
 * The list item loads the theme, keeps it and then binds from it. The featured item keeps no
 * theme: its title, description and foreground each ask the theme service through WithTheme.
 */
#include "Game/EventKit/Quests/IQuestForPieces.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/MapThemeData.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/Welcome/WelcomeEventInfoItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

using namespace Norvex;

// Shows a collection event on the welcome screen. The season's theme has texts and pictures for each kind of piece.

class BiscaneTimeEventItem final : public WelcomeEventInfoItem {
public:
    // Waits until the season's theme is loaded, or known to be missing.
    void Bind() override {
        // Without a theme service there is nothing to wait for, so the item is bound at once and
        // the overrides below fall back to the base class.
        if (isThemeLoaded || !themes)
            return WelcomeEventItem::Bind();
        themes->LoadThemeDataContainer<WelcomeScreenThemeData>({this, [this](WelcomeScreenThemeData *container) {
                                                                    // The theme is stored before the bind, because
                                                                    // BindTitleText and BindBackgroundSprite read it. A
                                                                    // null container also counts as loaded; the item
                                                                    // then shows its own title and background.
                                                                    theme = container;
                                                                    isThemeLoaded = true;
                                                                    WelcomeEventItem::Bind();
                                                                }});
    }

    static void Describe(TypeDescription<BiscaneTimeEventItem> type) { type.Base<WelcomeEventItem>(); }

protected:
    void OnCreated() override {
        WelcomeEventItem::OnCreated();
        // A theme change only clears the flag; the next Bind loads the theme again. Until then the
        // old pointer stays.
        if (themes)
            themes->OnThemeDataChanged.Add({this, [this](bool) { isThemeLoaded = false; }});
    }

private:
    std::string Variant() const {
        const auto *quest = ModelAs<IQuestForPieces>();
        return quest ? quest->Variant() : std::string();
    }
    void BindTitleText() override {
        const std::string key = theme ? theme->GetCollectionEventTitleTextKey(Variant()) : "";
        if (key.empty())
            WelcomeEventItem::BindTitleText();
        else
            ShowText(eventTitle, Services::Translation()->Translate(key));
    }
    void BindBackgroundSprite() override {
        Sprite *background = theme ? theme->GetCollectionEventBackgroundSprite(Variant()) : nullptr;
        if (!background)
            return WelcomeEventItem::BindBackgroundSprite();
        if (backgroundImage)
            backgroundImage->SetSprite(background);
        Switch(backgroundImage, true);
    }

    ServiceRef<IThemeService> themes;
    Ref<WelcomeScreenThemeData> theme;
    bool isThemeLoaded = false;
};
DESCRIBED_TYPE(BiscaneTimeEventItem, "Tarrowby.BiscaneTimeEventItem")

class WelcomeFeaturedBiscaneTimeEvent final : public WelcomeFeaturedEvent {
public:
    void Setup(WelcomeFeaturedItemLayout &layout) override {
        WelcomeFeaturedEvent::Setup(layout);
        RequireModel<IQuestForPieces>();
    }

    static void Describe(TypeDescription<WelcomeFeaturedBiscaneTimeEvent> type) { type.Base<WelcomeFeaturedEvent>(); }

private:
    // Calls 'show' with the season's theme. If there is no theme, or 'show' returns false, calls 'otherwise'.
    template <typename Themed>
    void WithTheme(const Themed &show, void (WelcomeFeaturedBiscaneTimeEvent::*otherwise)()) {
        // Copies 'show' and 'otherwise', since the theme may arrive after WithTheme has returned.
        // The quest is looked up only when the callback runs, so the variant is the one valid at
        // that time.
        const auto onLoaded = [this, show, otherwise](const WelcomeScreenThemeData *theme) {
            const auto *quest = ModelAs<IQuestForPieces>();
            if (!theme || !quest || !show(*theme, quest->Variant()))
                (this->*otherwise)();
        };
        // Without the service the callback runs at once with null, which leads to 'otherwise'.
        if (const ServiceRef<IThemeService> themes; themes)
            themes->LoadThemeDataContainer<WelcomeScreenThemeData>({this, onLoaded});
        else
            onLoaded(nullptr);
    }
    void BindTitleText() override {
        WithTheme(
            [this](const WelcomeScreenThemeData &theme, const std::string &variant) {
                const std::string key = theme.GetCollectionEventTitleTextKey(variant);
                // The key is set even if it is empty; the false returned then makes BindOwnTitle
                // bind the title again.
                LabelTextUtility::SetKey(eventTitle, key);
                return !key.empty();
            },
            &WelcomeFeaturedBiscaneTimeEvent::BindOwnTitle);
    }
    void BindDescriptionText() override {
        WithTheme(
            [this](const WelcomeScreenThemeData &theme, const std::string &variant) {
                const std::string key = theme.GetCollectionEventFeaturedTextKey(variant);
                LabelTextUtility::SetKey(eventDescription, key);
                return !key.empty();
            },
            &WelcomeFeaturedBiscaneTimeEvent::BindOwnDescription);
    }
    void BindForegroundImage() override {
        WithTheme(
            [this](const WelcomeScreenThemeData &theme, const std::string &variant) {
                Sprite *featured = theme.GetCollectionEventFeaturedSprite(variant);
                if (featured && eventImage) {
                    eventImage->SetSprite(featured);
                    eventImage->SetEnabled(true);
                }
                // True even if there is no eventImage: what counts is whether the theme has the
                // picture.
                return featured != nullptr;
            },
            &WelcomeFeaturedBiscaneTimeEvent::BindOwnForeground);
    }
    void BindOwnTitle() {
        // The layout is tested because this can run from the theme callback, after the bind call
        // that asked for it has ended. The same holds for the two methods below.
        if (EventLayout())
            WelcomeFeaturedEvent::BindTitleText();
    }
    void BindOwnDescription() {
        if (EventLayout())
            WelcomeFeaturedEvent::BindDescriptionText();
    }
    void BindOwnForeground() {
        if (EventLayout())
            WelcomeFeaturedEvent::BindForegroundImage();
    }
};
DESCRIBED_TYPE(WelcomeFeaturedBiscaneTimeEvent, "Tarrowby.WelcomeFeaturedBiscaneTimeEvent")

}
