/*
 * Fills a tile and a featured entry of the welcome screen from the portal event's model. Both run
 * the base class's Setup first and then replace texts and pictures, choosing between open and
 * closed portal; an event of another type keeps what the base class has set. Pictures and titles
 * are chosen during Setup only, while the tile's timer text is worked out again in
 * UpdateTimerOnSecond.
 */
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// What a NewMechanicsReveal event shows on the welcome screen.

class NewMechanicsRevealWelcomeEventItem final : public WelcomeEventItem {
public:
    // Shows the event's own texts and pictures. If the tile has a layout, Bind replaces them.
    void Setup(IComponentHolder &newModel) override {
        // The new model reaches Portal() only through this call, so it has to come before the
        // check below.
        WelcomeEventItem::Setup(newModel);
        if (!Portal())
            return;
        if (const auto *texts = Portal()->Localization())
            ShowText(eventTitle, Services::Translation()->Translate(texts->eventTitleKey));
        Switch(backgroundImage, true);
        const NewMechanicsAssets &assets = Portal()->Assets();
        if (backgroundImage)
            backgroundImage->SetSprite((Portal()->IsPortalOpen() ? assets.OpenPortalWelcomeScreenItemSprite
                                                                 : assets.ClosedPortalWelcomeScreenItemSprite)
                                           .Get());
    }

    static void Describe(TypeDescription<NewMechanicsRevealWelcomeEventItem> type) { type.Base<WelcomeEventItem>(); }

private:
    const INewMechanicsRevealQuestModel *Portal() const { return ModelAs<INewMechanicsRevealQuestModel>(); }

    void UpdateTimerOnSecond() override {
        // An evergreen event shows the levels still to win in place of the base class's timer.
        if (!Portal() || !Portal()->IsEvergreen())
            return WelcomeEventItem::UpdateTimerOnSecond();
        // With 3 wins required and 1 made, 2 are left. At 3 of 3 or more the result is below 1 and
        // the text becomes empty, so no zero or negative count is shown.
        const int32_t left = Portal()->WinRequireLevels() - Portal()->CurrentWinCount();
        ShowText(eventTimer, left < 1 ? "" : LevelsToGo(left));
    }
};
DESCRIBED_TYPE(NewMechanicsRevealWelcomeEventItem, "Tarrowby.NewMechanicsRevealWelcomeEventItem")

class NewMechanicsRevealFeaturedEventItem final : public WelcomeFeaturedEvent {
    using Self = NewMechanicsRevealFeaturedEventItem;

public:
    void Setup(WelcomeFeaturedItemLayout &layout) override {
        WelcomeFeaturedEvent::Setup(layout);
        const auto *portal = ModelAs<INewMechanicsRevealQuestModel>();
        if (!portal)
            return;
        // Without localization the base class's texts stay, but the picture below is still
        // replaced.
        if (const auto *texts = portal->Localization())
            ShowTexts(*portal, *texts);
        const NewMechanicsAssets &assets = portal->Assets();
        if (eventImage)
            eventImage->SetSprite((portal->IsPortalOpen() ? assets.OpenPortalWelcomeScreenCarouselSprite
                                                          : assets.ClosedPortalWelcomeScreenCarouselSprite)
                                      .Get());
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedEvent>().Fields<&Self::eventSubtitle, &Self::openTextColor, &Self::closedTextColor>();
    }

private:
    // Each label may be missing from a layout, and the others are still filled. The description
    // comes last because its check leaves the function.
    void ShowTexts(const INewMechanicsRevealQuestModel &portal, const NewMechanicsLocalizationKeys &texts) {
        const auto translation = Services::Translation();
        const bool isOpen = portal.IsPortalOpen();
        if (eventTitle)
            eventTitle->SetText(translation->Translate(texts.eventTitleKey));
        if (eventSubtitle) {
            // Sets the host active as well as inactive, so a subtitle hidden earlier comes back
            // once there is a key for it.
            eventSubtitle->Host()->SetActive(!texts.eventSubTitleKey.empty());
            const Color &color = isOpen ? texts.openPortalFeaturedWelcomeScreenSubtitleColor
                                        : texts.closedPortalFeaturedWelcomeScreenSubtitleColor;
            // The colour is written into the text as a tag, with the "#" supplied by the format
            // string. Digits such as FF8800 therefore give a tag with #FF8800 around the
            // translated subtitle.
            if (!texts.eventSubTitleKey.empty())
                eventSubtitle->SetText(Format("<color=#{0}>{1}</color>", color.RgbDigits(),
                                              translation->Translate(texts.eventSubTitleKey)));
        }
        if (!eventDescription)
            return;
        // The open text receives colour digits as its parameter, the closed text the number of
        // wins required. That is the whole requirement, not what is left: 1 selects the singular
        // key, while 3 selects the plural one, even after 2 wins.
        eventDescription->SetText(
            isOpen ? translation->Translate(texts.openPortalFeaturedWelcomeScreenBodyKey,
                                            texts.openPortalFeaturedWelcomeScreenBodyColorParameter.RgbDigits())
                   : translation->Translate(portal.WinRequireLevels() == 1
                                                ? texts.closedPortalFeaturedWelcomeScreenSingularBodyKey
                                                : texts.closedPortalFeaturedWelcomeScreenPluralBodyKey,
                                            ToText(portal.WinRequireLevels())));
        // The colour of the whole label comes from this entry's own fields, unlike the subtitle's,
        // which comes from the event's texts.
        eventDescription->SetColor(isOpen ? openTextColor : closedTextColor);
    }

    Ref<Label> eventSubtitle;
    Color openTextColor = Color::White;
    Color closedTextColor = Color::White;
};
DESCRIBED_TYPE(NewMechanicsRevealFeaturedEventItem, "Tarrowby.NewMechanicsRevealFeaturedEventItem")

}
