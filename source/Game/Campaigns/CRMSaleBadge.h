#pragma once

#include "Game/Map/Badges/AbstractBadge.h"

#include "Engine/Services/SecondTicker.h"
#include "GameServices/crm/v3/actions/BundleActions.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace gs {
class APIError;
}
namespace Norvex {
struct CampaignPurchaseCompletedEvent;
}

namespace Tarrowby {

struct WaitForInput;

// The badge of a campaign's sale that has an end: it counts down, and shines now and then. While hidden, it looks for a
// sale whenever the map comes to rest. A tap starts whatever the campaigns offer by then, even if it isn't this sale.
class CRMSaleBadge final : public AbstractBadge {
public:
    static constexpr std::string_view TRIGGER = "map_badge_click_sale";
    static constexpr int64_t SHINE_PERIOD_S = 15;

    void Show() override;
    void CheckForActions();

    static void Describe(TypeDescription<CRMSaleBadge> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { Norvex::SecondTicker::Leave({this, &CRMSaleBadge::UpdateBadgeTimer}); }

private:
    using Actions = gs::crm::v3::actions::CustomerRelationshipActions;
    using SaleAction = gs::crm::v3::actions::SaleAction;

    void OnWaitForInput(WaitForInput &event);
    void LookForSale();
    void RunActionsFromTrigger(const Actions &actions);
    void Adopt(const std::shared_ptr<SaleAction> &sale);
    void Initialize();
    void UpdateBadgeTimer();
    void Shine(int64_t secondsLeft) const;
    int64_t TimeLeft() const;
    void OnCRMEndTimeSale();
    void OnSold(Norvex::CampaignPurchaseCompletedEvent &event);

    void OnTapAnswered(const Actions &actions);
    void OnTapFailed(const gs::APIError &error);
    void OnStartedActionCompleted();

    gs::crm::v3::actions::ActionType badgeCrmActionType = gs::crm::v3::actions::ActionType::Sale;
    Ref<Label> timer;
    // The name of its picture is reported with clicks on the badge.
    Ref<Image> shineImage;
    Ref<ClipPlayer> shineComponent;

    bool isChecking = false;
    bool processing = false;
    std::shared_ptr<SaleAction> crmSaleAction;
    // The action that a tap has started.
    std::shared_ptr<gs::crm::v3::actions::CustomerRelationshipAction> startedAction;
};

}
