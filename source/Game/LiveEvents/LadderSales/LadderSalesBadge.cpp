/*
 * Keeps the map badge of a ladder sale in step with the sale. Both progress updates and timer
 * updates end in UpdateView, which asks for the state anew and picks the layout and the tag from
 * it. Apart from that, CheckCompliance hides the badge when the sale isn't meant for the player.
 */
#include "Game/LiveEvents/LadderSales/LadderSalesBadge.h"

#include "Game/Events/MapEvents.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::ComplianceSdk::ComplianceService;

void LadderSalesBadge::OnStart() {
    // The age state may change while the badge is on the map, so the check is repeated on every
    // change. The call at the end of OnStart covers a state that was settled before.
    if (const auto compliance = ComplianceService::Service())
        compliance->OnComplianceStateChanged.Add({this, [this](const auto &) { CheckCompliance(); }});
    StandardEventModelBadge::OnStart();
    CheckCompliance();
}

void LadderSalesBadge::CheckCompliance() {
    // This only hides the badge. Nothing here shows it again if a later change would allow the
    // sale.
    if (EventModel() && !EventModel()->IsUnderAgeSafe())
        Host()->SetActive(false);
}

void LadderSalesBadge::UpdateProgress() {
    StandardEventModelBadge::UpdateProgress();
    if (EventModel())
        UpdateView(EventModel()->TimeLeft());
}

void LadderSalesBadge::UpdateView(int64_t timeLeft) {
    if (IsOnLowTime())
        view->SetBottomContainerImageTint(progressBottomContainerColorOnLowTime);
    view->SetBottomContainerText(GetTimerText(timeLeft));
    // A soft store item that costs less than 1 also counts as CLAIM, so the "free" tag isn't
    // limited to bundles of the category Free.
    switch (State()) {
    case PlayerFacingStates::CLAIM:
        view->SetLayout({.HasPip = true});
        return ShowTag(FREE, freeTagMat, freeColor, freeClip);
    case PlayerFacingStates::PROGRESS:
        view->SetLayout({});
        return ShowTag(LADDER_SALE_OFFERS_TAG, offerTagMat, offerColor, offersClip);
    case PlayerFacingStates::END:
        if (Host()->IsActiveSelf())
            Services::Event()->Dispatch<StandardizedBadgeSelfDeactivated>();
        return;
    default:
        return;
    }
}

void LadderSalesBadge::ShowTag(std::string_view textKey, const Ref<Material> &material, const Color &color,
                               const Ref<AnimationClip> &clip) {
    redTagTmp->SetText(Services::Translation()->Translate(textKey));
    redTagTmp->SetSharedMaterial(material.Get());
    salesTagImage->SetColor(color);
    // Without a clip the text, material and colour still change, and no new animation is started.
    if (clip)
        animationComponent->Play(clip->Name());
}

void LadderSalesBadge::Describe(TypeDescription<LadderSalesBadge> type) {
    using Self = LadderSalesBadge;
    // Lists the parts that are set from outside. A new field of that kind has to be added here as
    // well.
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::redTagTmp, &Self::freeTagMat, &Self::offerTagMat, &Self::animationComponent,
                &Self::offersClip, &Self::freeClip, &Self::salesTagImage, &Self::freeColor, &Self::offerColor,
                &Self::progressBottomContainerColorOnLowTime>();
}
DESCRIBED_TYPE(LadderSalesBadge, "Tarrowby.LadderSalesBadge")

}
