/*
 * Connects the campaign client to the game's own reward, event and download services. Each of the
 * three classes implements an interface of the client and is described under a type name. The item
 * handler turns item ids into rewards and records gifts under names built from their ids. The
 * mapper ties a type of action to the class that carries it out, and the asset manager holds back
 * its list of files until campaigns are enabled.
 */
#include "Game/Campaigns/CRMv3Manager.h"
#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Rewards/RewardSources.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/crm/v3/AssetManagers.h"
#include "GameServices/crm/v3/actions/mappers/CustomerRelationshipActionsMapper.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/mtx/ItemHandler.h"

// What the campaigns of the game-services client know of this game: its items, and its own kinds of actions.
namespace Tarrowby {

using namespace Norvex;

// Gives the player the rewards that campaigns grant or sell. Those of a gift are shown together.
class CampaignItemHandler final : public gs::mtx::ItemHandler, public Target {
public:
    // An id counts as known if at least one reward strategy has it as its key. Without a reward
    // service no id is valid.
    bool IsValid(std::string_view itemId, const Dictionary &) override {
        const ServiceRef<IRewardService> rewards;
        return rewards &&
               !rewards->GetRewards([&](IRewardStrategy &strategy) { return strategy.Key() == itemId; }).empty();
    }
    void GiveItem(std::string_view itemId, int32_t amount, bool isGift, const Dictionary &data) override {
        DefaultRewardSource &source = isGift ? gift : RewardSources::Get().Purchase;
        ServiceRef<IRewardService>()->Apply(RewardModel(std::string(itemId), amount, data), &source);
        Services::Client()->Update();
        // Several items given before the next frame share one popup: of three, the first sets the
        // flag and schedules ShowGift, and the other two find it set.
        if (isGift && !std::exchange(isShowing, true))
            Services::Async()->OnNextFrame(Delegate(this, &CampaignItemHandler::ShowGift));
    }

    void GiveGift(std::string_view id, const Action &giveItems) override {
        std::ignore = GrantedPrizes::Grant(NameOfGift(id), "", giveItems);
    }
    bool HasGivenGift(std::string_view id) override { return GrantedPrizes::Has(NameOfGift(id), ""); }
    void ForgetGift(std::string_view id) override { GrantedPrizes::Forget(NameOfGift(id)); }

    static void Describe(TypeDescription<CampaignItemHandler> type) {
        type.Interface<gs::mtx::ItemHandler>().Constructor<>();
    }

private:
    // GiveGift, HasGivenGift and ForgetGift have to agree on this name. With another prefix, gifts
    // recorded earlier would no longer be found.
    static std::string NameOfGift(std::string_view id) { return "campaign " + std::string(id); }
    void ShowGift() {
        // Cleared before the popup is requested, so that a gift item given from here on schedules
        // a popup of its own.
        isShowing = false;
        ServiceRef<IRewardFlowManager>()->ShowPopup({&gift});
    }

    // A member rather than a local, because ShowGift passes its address a frame after GiveItem has
    // filled it.
    DefaultRewardSource gift{"campaign", RewardConstants::Context::GIFT, "campaign_gift_title"};
    bool isShowing = false;
};
DESCRIBED_TYPE(CampaignItemHandler, "Tarrowby.CampaignItemHandler")

class CampaignActionsMapper final : public gs::crm::v3::actions::mappers::CustomerRelationshipActionsMapper {
public:
    std::vector<gs::crm::v3::actions::mappers::CustomerRelationshipActionDefinition> GetDefinitions() const override {
        // The second string must equal the name in DESCRIBED_TYPE of TemplateSaleAction, as the
        // class is referred to only by that name here.
        return {{std::string(TemplateSaleAction::TYPE), "Tarrowby.TemplateSaleAction"}};
    }

    static void Describe(TypeDescription<CampaignActionsMapper> type) {
        type.Interface<gs::crm::v3::actions::mappers::CustomerRelationshipActionsMapper>().Constructor<>();
    }
};
DESCRIBED_TYPE(CampaignActionsMapper, "Tarrowby.CampaignActionsMapper")

// Downloads the pictures and films ahead only for players whom campaigns can reach. Until they are downloaded, they are
// shown from the web.
class CampaignAssetManager final : public gs::crm::v3::AssetManager, public Target {
public:
    explicit CampaignAssetManager(gs::dlc::DLC &dlc) : downloads(dlc) {}

    void LoadAssets(const std::vector<std::string> &files) override {
        // While a list is waiting, a further call just replaces it, so DownloadIfNeeded isn't
        // registered twice.
        const bool isWaiting = !waiting.empty();
        waiting = files;
        if (!isWaiting)
            RootProjectContext::OnAppInitialized().Add(Delegate(this, &CampaignAssetManager::DownloadIfNeeded));
    }
    gs::OptionalText resolvePath(const gs::OptionalText &path) override {
        const gs::OptionalText downloaded = downloads.resolvePath(path);
        return downloaded ? downloaded : path;
    }

    static void Describe(TypeDescription<CampaignAssetManager> type) {
        type.Interface<gs::crm::v3::AssetManager>().Constructor<gs::dlc::DLC &>();
    }

private:
    void DownloadIfNeeded() {
        // While campaigns are off, this asks again at the next MapReady, as the player may have
        // reached their level by then. The exchange empties the list, so a later LoadAssets
        // registers again.
        if (CRMv3Manager::IsEnabled())
            downloads.LoadAssets(std::exchange(waiting, {}));
        else
            Services::Event()->OnNextDispatch<MapReady>(this, &CampaignAssetManager::DownloadIfNeeded);
    }

    gs::crm::v3::DLCAssetManager downloads;
    std::vector<std::string> waiting;
};
DESCRIBED_TYPE(CampaignAssetManager, "Tarrowby.CampaignAssetManager")

}
