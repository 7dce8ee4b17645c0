#include "Game/EventKit/IEventTraits.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The badge of a sale for which the player puts a bundle together. It hides from players who are too young for it.
class BuildABundleMapBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<BuildABundleMapBadge> type) { type.Base<BaseEventBadge>(); }

protected:
    void OnStart() override {
        if (const auto compliance = Kelvane::ComplianceSdk::ComplianceService::Service())
            compliance->OnComplianceStateChanged.Add({this, [this](const auto &) { HideFromChildren(); }});
        BaseEventBadge::OnStart();
        HideFromChildren();
    }
    bool IsInputBlocked() const override {
        return !EventModel() || EventModel()->TimeLeft() < 1 || BaseEventBadge::IsInputBlocked();
    }

private:
    void HideFromChildren() {
        if (const auto *sale = dynamic_cast<const IUnderAgeSafe *>(EventModel()); sale && !sale->IsUnderAgeSafe())
            Host()->SetActive(false);
    }
};
DESCRIBED_TYPE(BuildABundleMapBadge, "Tarrowby.BuildABundleMapBadge")

}
