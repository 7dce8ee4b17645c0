/*
 * Fills a flyer's popup from the flyer's settings and handles its button. Setup counts the
 * opening, sets the texts and colours, and asks the link service whether the flyer's link is
 * valid. That answer, kept in hasDeepLink, picks the button's label and later tells ButtonClick
 * whether to follow the link. The outcome goes into the model's DidDeepLink, from which the
 * analytics data is made.
 */
#include "Game/DeepLinks/IDeepLinkManager.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/Flyer/ModularFlyerToken.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

struct ModularFlyerPopupConfig : PlainEventPopupConfig<CanvasViewType::MODULAR_FLYER_POPUP>, IAutoPopupLogPopupConfig {
    bool IsAutoPopup() const override { return isAutoPopup; }
    void SetIsAutoPopup(bool is) override { isAutoPopup = is; }
    static void Describe(TypeDescription<ModularFlyerPopupConfig> type) {
        type.Base<EventPopupConfig>().State<&ModularFlyerPopupConfig::isAutoPopup>("IsAutoPopup");
    }

private:
    // False until it is set, so an opening is not counted as automatic by default.
    bool isAutoPopup = false;
};
DESCRIBED_EVENT_POPUP(ModularFlyerPopupConfig)

// The popup of a flyer, composed from the flyer's settings. Its one button follows the flyer's link, if that leads
// anywhere now.
class ModularFlyerPopup final : public BaseEventPopup<ModularFlyerPopupConfig> {
public:
    static constexpr std::string_view DEEPLINK_BUTTON_TEXT_KEY = "all_go";
    static constexpr std::string_view DEFAULT_BUTTON_TEXT_KEY = "ok";

    void ButtonClick();

    static void Describe(TypeDescription<ModularFlyerPopup> type);

protected:
    bool Setup() override;
    AnalyticsData GetAnalyticsData() const override {
        return TryGetModel() ? AnalyticsData(TryGetModel()->GetAnalyticsData()) : std::nullopt;
    }

private:
    // Null if there is no model or if it isn't a flyer. Setup then refuses to open the popup.
    ModularFlyerGemModel *TryGetModel() const { return dynamic_cast<ModularFlyerGemModel *>(Model()); }
    void ShowPicture(const ModularFlyerGemModel &flyer, const PopupImageMapping::PopupImageData &picture) const;

    Ref<ModularFlyerAssets> modularFlyerAssets;
    Ref<Label> titleText, bodyText;
    Ref<Image> titleBannerImage, mainImage;
    Ref<SceneObject> timer, bell;
    Ref<Label> buttonText;
    ModularFlyerToken token;

    // Decided once in Setup, so that the button's label and its effect agree.
    bool hasDeepLink = false;
};

bool ModularFlyerPopup::Setup() {
    // Comes before PopupShown, so that a popup that can't be set up doesn't use up an automatic
    // opening.
    if (!BasePopup::Setup() || !TryGetModel())
        return false;
    ModularFlyerGemModel &flyer = *TryGetModel();
    // With maxAutoPopup at 1, an automatic opening raises the count from 0 to 1 here, and the
    // validator refuses the next one.
    flyer.PopupShown(Config().IsAutoPopup());
    // Clears the outcome of an earlier opening, which analytics would otherwise report for this
    // one.
    flyer.DidDeepLink = false;
    titleText->SetText(TextOfFlyer(flyer.PopupTitleText(), flyer.PopupTitleTextV0()));
    bodyText->SetText(TextOfFlyer(flyer.PopupBodyText(), flyer.PopupBodyTextV0(), flyer.PopupBodyTextV1()));
    // An empty or unknown colour leaves the banner's own colour in place.
    if (const std::string color = flyer.PopupBannerColor(); !color.empty())
        if (const std::optional<Color> found = modularFlyerAssets->TryGetColor(color))
            titleBannerImage->SetColor(*found);
    timer->SetActive(flyer.TimerOn());
    const ServiceRef<IDeepLinkManager> links;
    // Without a link service the flyer counts as having no link: the button gets the default label
    // and only closes the popup.
    hasDeepLink = links && links->IsValid(flyer.DeepLinkKey());
    buttonText->SetText(TextOfFlyer(hasDeepLink ? DEEPLINK_BUTTON_TEXT_KEY : DEFAULT_BUTTON_TEXT_KEY));
    // Without an entry for the picture, token and bell are left untouched too, even if a token
    // text is set.
    if (const auto *picture = modularFlyerAssets->TryGetPopupImageData(flyer.PopupSprite()))
        ShowPicture(flyer, *picture);
    return true;
}

void ModularFlyerPopup::ShowPicture(const ModularFlyerGemModel &flyer,
                                    const PopupImageMapping::PopupImageData &picture) const {
    // An unset material or sprite leaves the label or image as it is.
    if (picture.popupTitleTextMaterialOverride)
        titleText->SetSharedMaterial(picture.popupTitleTextMaterialOverride.Get());
    if (picture.popupSprite)
        mainImage->SetSprite(picture.popupSprite.Get());
    bell->SetActive(!picture.hideBell);
    // hasText depends on the text key, not on its translation.
    token.Show({.sprite = picture.popupTokenSprite.Get(),
                .position = picture.popupTokenPosition,
                .fontSize = picture.popupTokenFontSize,
                .clip = picture.popupTokenAnimationClip.Get(),
                .hasText = !flyer.PopupTokenText().empty(),
                .text = TextOfFlyer(flyer.PopupTokenText(), flyer.PopupTokenTextV0())});
}

void ModularFlyerPopup::ButtonClick() {
    // The link can still fail here although Setup found it valid, so the result is stored. This
    // happens before Close, so that data gathered during closing already includes it.
    if (ModularFlyerGemModel *flyer = TryGetModel(); flyer && hasDeepLink)
        flyer->DidDeepLink = ServiceRef<IDeepLinkManager>()->TryApplyDeepLink(flyer->DeepLinkKey());
    Close();
}

void ModularFlyerPopup::Describe(TypeDescription<ModularFlyerPopup> type) {
    using Self = ModularFlyerPopup;
    type.Base<BaseEventPopup<ModularFlyerPopupConfig>>()
        .Fields<&Self::modularFlyerAssets, &Self::titleText, &Self::bodyText, &Self::titleBannerImage, &Self::mainImage,
                &Self::timer, &Self::bell, &Self::buttonText, &Self::token>()
        .Methods<&Self::ButtonClick>();
}
DESCRIBED_TYPE(ModularFlyerPopup, "Tarrowby.ModularFlyerPopup")

}
