#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/Rewards/RewardSources.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/State/ClientStore.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/crm/v3/actions/mappers/CustomerRelationshipActionsMapper.h"
#include "GameServices/mtx/ItemHandler.h"

// What the client's campaigns know of this game: its items, and its own kinds of actions.
namespace Tarrowby {

using namespace Norvex;

// Gives the rewards of the game, and shows all that one gift has brought.
class CampaignItemHandler final : public gs::mtx::ItemHandler, public Target {
public:
    bool IsValid(std::string_view itemId, const Dictionary &) override {
        const ServiceRef<IRewardService> rewards;
        return rewards &&
               !rewards->GetRewards([&](IRewardStrategy &strategy) { return strategy.Key() == itemId; }).empty();
    }
    void GiveItem(std::string_view itemId, int32_t amount, bool isGift, const Dictionary &data) override {
        DefaultRewardSource &source = isGift ? gift : RewardSources::Get().Purchase;
        ServiceRef<IRewardService>()->Apply(RewardModel(std::string(itemId), amount, data), &source);
        Services::Client()->Update();
        if (!isGift || std::exchange(isShowing, true))
            return;
        // Together with the report that it was given.
        Services::Async()->AtEndOfFrame([] { WritePlayerState(); });
        Services::Async()->OnNextFrame(Delegate(this, &CampaignItemHandler::ShowGift));
    }

    static void Describe(TypeDescription<CampaignItemHandler> type) {
        type.Interface<gs::mtx::ItemHandler>().Constructor<>();
    }

private:
    void ShowGift() {
        isShowing = false;
        ServiceRef<IRewardFlowManager>()->ShowPopup({&gift});
    }

    DefaultRewardSource gift{"campaign", RewardConstants::Context::GIFT, "campaign_gift_title"};
    bool isShowing = false;
};
DESCRIBED_TYPE(CampaignItemHandler, "Tarrowby.CampaignItemHandler")

class CampaignActionsMapper final : public gs::crm::v3::actions::mappers::CustomerRelationshipActionsMapper {
public:
    std::vector<gs::crm::v3::actions::mappers::CustomerRelationshipActionDefinition> GetDefinitions() const override {
        return {{std::string(TemplateSaleAction::TYPE), "Tarrowby.TemplateSaleAction"}};
    }

    static void Describe(TypeDescription<CampaignActionsMapper> type) {
        type.Interface<gs::crm::v3::actions::mappers::CustomerRelationshipActionsMapper>().Constructor<>();
    }
};
DESCRIBED_TYPE(CampaignActionsMapper, "Tarrowby.CampaignActionsMapper")

}
