/*
 * Keeps a sale's map badge in step with the time left and with the compliance state. OnStart
 * subscribes to compliance changes, and each timer update asks for a new layout of the badges once
 * the time is up. Both the text and that check rely on TimeLeft, which gives 0 without a model, so
 * a badge without a sale counts as ended.
 */
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Kelvane::ComplianceSdk::ComplianceService;
using Norvex::Services;

// The badge of a sale, which shakes when the map comes into view.
class RiraQuestBadge final : public BaseQuestBadge, public IBadgeAnimation {
public:
    // Has to be asked before PlayMapAnimations, which uses the component without a check.
    bool ValidateCanAnimate() const override { return bool(badgeAnimationComponent); }
    float GetAnimationTime() const override {
        // The time is 1.7 if cooldownConstants is missing, and 0 only if the dynamic timeout is
        // turned on there.
        const auto &times = Services::Config()->Get<SmallFeatureConfig>()->cooldownConstants;
        return times && times->useDynamicMapBadgeTimeout ? 0 : 1.7f;
    }
    void PlayMapAnimations() override { badgeAnimationComponent->Play(); }

    static void Describe(TypeDescription<RiraQuestBadge> type) {
        type.Base<BaseQuestBadge>()
            .Fields<&RiraQuestBadge::hideOnTimerComplete, &RiraQuestBadge::badgeAnimationComponent>();
    }

protected:
    void OnStart() override {
        // Covers later changes, while the direct call below covers the state at the start. Without
        // the service, that call is the only check.
        if (const auto compliance = ComplianceService::Service())
            compliance->OnComplianceStateChanged.Add({this, [this](const auto &) { CheckCompliance(); }});
        BaseQuestBadge::OnStart();
        CheckCompliance();
    }
    void UpdateQuestBadgeTimer() override {
        BaseQuestBadge::UpdateQuestBadgeTimer();
        // Makes the map lay out its badges again, without this one.
        if (hideOnTimerComplete && IsActiveAndEnabled() && TimeLeft() < 1)
            Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
    }
    std::string GetTimerText() const override {
        return Norvex::TimeFormat::MillisecondsToStdHumanReadableWithEnded(TimeLeft());
    }

private:
    int64_t TimeLeft() const { return EventModel() ? EventModel()->TimeLeft() : 0; }
    // Hides the badge from children if the sale isn't for them.
    void CheckCompliance() const {
        // A model that doesn't implement IUnderAgeSafe leaves the badge as it is.
        const auto *careful = dynamic_cast<const IUnderAgeSafe *>(EventModel());
        if (careful && !careful->IsUnderAgeSafe())
            Host()->SetActive(false);
    }

    bool hideOnTimerComplete = true;
    Ref<ClipPlayer> badgeAnimationComponent;
};
DESCRIBED_TYPE(RiraQuestBadge, "Tarrowby.RiraQuestBadge")

}
