/*
 * Fills a message card from its configuration and reports its display and its clicks to analytics.
 * OnCreated stores the card's size, and Setup then hides the parts without a text, sets the
 * labels, fits the height and picks the button's colours. Both reports pass through Track before
 * they are dispatched, so they describe the message in the same way.
 */
#include "Game/UI/BasicMessagePopup.h"

#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

void BasicMessagePopup::OnCreated() {
    BasePopup::OnCreated();
    // Stored once, before Setup changes it, so that each message starts from the full size.
    if (bgRectTransform)
        originalBgSize = bgRectTransform->SizeDelta();
}

bool BasicMessagePopup::Setup() {
    const BasicMessagePopupConfig &message = Config();
    const bool hasButton = !message.affirmativeText.empty();
    closeButton->SetActive(message.hasCloseButton);
    titleBar->SetActive(!message.title.empty());
    affirmativeButton->SetActive(hasButton);
    LabelTextUtility::SetKey(titleText, message.title);
    LabelTextUtility::SetKeyOrTemplate(mainText, message.mainText);
    LabelTextUtility::SetKey(affirmativeText, message.affirmativeText);
    // Subtracts from the stored size, not the current one, so the card doesn't shrink further with
    // each message. With a stored height of 600 and a button of 120, a message without a button
    // gets 480, and the next one with a button gets 600 again.
    if (bgRectTransform)
        bgRectTransform->SetSizeDelta(originalBgSize - Vector2(0, hasButton ? 0 : buttonRectTransform->Height()));
    // Green is set explicitly, too, since the popup may still be red from an earlier message.
    SetAffirmativeButtonColor(message.buttonImageKey == RED_BUTTON ? redButtonColors : greenButtonColors);
    return true;
}

void BasicMessagePopup::SetAffirmativeButtonColor(const ButtonColor &buttonColor) {
    if (buttonColor.textMaterial)
        affirmativeText->SetSharedMaterial(buttonColor.textMaterial.Get());
    if (buttonColor.face)
        affirmativeButtonFace->SetSprite(buttonColor.face.Get());
    if (affiramtiveButtonBase)
        affiramtiveButtonBase->SetColors(buttonColor.topGradient, buttonColor.bottomGradient);
    // The frame gets the two colours in reverse, so its shading runs against that of the base.
    if (affiramtiveButtonFrame)
        affiramtiveButtonFrame->SetColors(buttonColor.bottomGradient, buttonColor.topGradient);
}

void BasicMessagePopup::DispatchPopupDisplayedEvent() {
    Norvex::PopupDisplayedEvent event(this);
    // The fields have to be filled before the dispatch, as handlers read the event during that
    // call.
    Track(event);
    Norvex::Services::Event()->Dispatch(event);
}

void BasicMessagePopup::OnButtonClickedForTracking(Button &button) {
    // Asks the base class for the pointer, because this class's own Config() dereferences it and
    // so can't be tested for null.
    if (!AbstractPopup::Config())
        return;
    Norvex::PopupClickEvent event(*this, Norvex::ClickIdentifierOf(button));
    Track(event);
    Norvex::Services::Event()->Dispatch(event);
}

void BasicMessagePopup::Track(Norvex::TrackedPopupEvent &event) const {
    event.itemID = Config().AnalyticsName;
    event.Category = Config().title;
    event.State = Config().mainText;
    event.Source = Config().AnalyticsSource;
}

void BasicMessagePopup::ButtonColor::Describe(TypeDescription<ButtonColor> type) {
    using Self = ButtonColor;
    type.Fields<&Self::topGradient, &Self::bottomGradient, &Self::textMaterial, &Self::face>();
}
void BasicMessagePopup::Describe(TypeDescription<BasicMessagePopup> type) {
    using Self = BasicMessagePopup;
    type.Base<BasePopup>()
        .Fields<&Self::closeButton, &Self::affirmativeButton, &Self::titleBar, &Self::titleText, &Self::mainText,
                &Self::affirmativeText, &Self::bgRectTransform, &Self::buttonRectTransform,
                &Self::affirmativeButtonFace, &Self::affiramtiveButtonBase, &Self::affiramtiveButtonFrame,
                &Self::greenButtonColors, &Self::redButtonColors>();
}
DESCRIBED_TYPE(BasicMessagePopup, "Tarrowby.BasicMessagePopup")

}
