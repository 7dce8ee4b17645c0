/*
 * Shows the current sale on the map, with a character, a colour and a countdown, and opens the
 * sale's popup on a click. Activate fetches the sale from the campaign manager and keeps it, and
 * the pictures, the timer and Show all work on that kept pointer. Once the time is up or the badge
 * is deactivated, Cleanup drops the pointer and stops the tick, after which a click does nothing.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/CRMv3Manager.h"
#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The map badge of a campaign's TemplateSaleAction. BadgeManager creates it while there is such a sale.
class TemplateSaleBadge final : public AbstractBadge {
public:
    void Activate() override;
    void Deactivate() override;
    void Show() override;

    static void Describe(TypeDescription<TemplateSaleBadge> type);

private:
    void SetupPictures();
    void UpdateBadgeTimer();
    void Cleanup();

    Ref<StandardBadgeView> view;
    // Both may be null.
    Ref<Image> characterImage;
    Ref<Image> backgroundImage;
    Ref<Component> bottomContainerObj;

    // The sale from the last Activate. Null after Cleanup, which is what Show and UpdateBadgeTimer
    // test for.
    std::shared_ptr<TemplateSaleAction> activatedTemplateSaleAction;
};

void TemplateSaleBadge::Activate() {
    // Hides the whole badge before the base class is activated, so none of the setup below runs
    // for such a player.
    if (IAgeGateService::IsKnownToBeUnderAge())
        return Host()->SetActive(false);
    AbstractBadge::Activate();
    const ServiceRef<ICRMv3Manager> campaigns;
    const auto manager = campaigns ? dynamic_cast<const CRMv3Manager *>(&*campaigns) : nullptr;
    if (!manager)
        return;
    std::shared_ptr<TemplateSaleAction> sale;
    if (!manager->TemplateSaleActionInstanceManager().TryGetCurrentTemplateSaleAction(sale)) {
        Services::GetLogger<TemplateSaleBadge>().Error("The badge was activated without a template sale");
        return;
    }
    // Must be set before SetupPictures and UpdateBadgeTimer, which read the sale from this field.
    activatedTemplateSaleAction = sale;
    view->SetMainIconTextText(Services::Translation()->Translate("saleElement_sale"));
    SetupPictures();
    const bool ends = sale->GetTimeRemaining() > 0;
    bottomContainerObj->Host()->SetActive(ends);
    // Runs the countdown only if this sale has an end. The countdown of an earlier sale is stopped.
    SecondTicker::Follow({this, &TemplateSaleBadge::UpdateBadgeTimer}, ends);
    // A sale without an end must not reach UpdateBadgeTimer: with no time remaining, that would
    // clean up the sale and make the badge deaf to clicks.
    if (!ends)
        return;
    Services::Event()->Dispatch<CRMTimeSaleBadgeActivated>();
    // Writes the time at once, not only at the first tick.
    UpdateBadgeTimer();
}

void TemplateSaleBadge::SetupPictures() {
    if (characterImage)
        if (const auto load =
                ServiceRef<ISpriteService>()->TryLoadSprite(activatedTemplateSaleAction->MapBadgeCharacter(), false))
            load->WithValue({this, [this](const Ref<Sprite> &sprite) {
                                 // The sprite arrives later and may be null; the picture that is
                                 // there then stays.
                                 if (sprite)
                                     characterImage->SetSprite(sprite.Get());
                             }});
    // A sale without this colour gives "#ffffff", so black appears only for a text that cannot be
    // parsed.
    if (backgroundImage)
        backgroundImage->SetColor(
            Color::TryParse(activatedTemplateSaleAction->MapBadgeBackgroundColor()).value_or(Color::Black));
}

void TemplateSaleBadge::UpdateBadgeTimer() {
    const int64_t left = activatedTemplateSaleAction ? activatedTemplateSaleAction->GetTimeRemaining() : 0;
    // The time is in milliseconds, so the countdown runs down to the last one. A missing sale
    // counts as 0 and also ends the tick.
    if (left < 1)
        return Cleanup();
    view->SetBottomContainerText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(left));
}

void TemplateSaleBadge::Cleanup() {
    activatedTemplateSaleAction = nullptr;
    SecondTicker::Leave({this, &TemplateSaleBadge::UpdateBadgeTimer});
}

void TemplateSaleBadge::Deactivate() {
    AbstractBadge::Deactivate();
    Cleanup();
}

void TemplateSaleBadge::Show() {
    if (!activatedTemplateSaleAction)
        return;
    activatedTemplateSaleAction->Show();
    AppItemClickedEvent event;
    event.Identifier = Name();
    Services::Event()->Dispatch(event);
}

void TemplateSaleBadge::Describe(TypeDescription<TemplateSaleBadge> type) {
    type.Base<AbstractBadge>()
        .Fields<&TemplateSaleBadge::view, &TemplateSaleBadge::characterImage, &TemplateSaleBadge::backgroundImage,
                &TemplateSaleBadge::bottomContainerObj>();
}
DESCRIBED_TYPE(TemplateSaleBadge, "Tarrowby.TemplateSaleBadge")

}
