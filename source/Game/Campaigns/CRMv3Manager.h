#pragma once

#include "Game/Campaigns/CRMv3ActionStrategy.h"
#include "Game/Campaigns/IStorefrontCampaigns.h"
#include "Game/Campaigns/TemplateSaleActionInstanceManager.h"

namespace gs {
class Client;
}

namespace Tarrowby {

class CRMManager;

// Asks the campaign service at the game's triggers, and runs what it brings. Nobody waits for it for long.
class CRMv3Manager final : public ICRMv3Manager, public IStorefrontCampaigns, public Target {
public:
    // In seconds. What comes later has to be asked for anew.
    static constexpr float PATIENCE = 3;

    explicit CRMv3Manager(gs::Client &client);
    ~CRMv3Manager() override;

    // The root "crm" switches campaigns on, above a level.
    static bool IsEnabled();
    bool IsReady() const override;
    void CheckTrigger(const std::string &trigger, Action onCheckComplete) override;
    void CheckTrigger(const std::string &trigger, Delegate<void(const Actions &)> onSuccess,
                      Delegate<void(const gs::APIError &)> onFailure) override;

    const Tarrowby::TemplateSaleActionInstanceManager &TemplateSaleActionInstanceManager() const {
        return templateSales;
    }
    std::shared_ptr<ITemplateSaleAction> CurrentTemplateSale() const override;
    void FindStorefront(Delegate<void(const Value &definition)> callback) override;

    static void Describe(TypeDescription<CRMv3Manager> type);

private:
    void OnReady();
    void OnActions(const std::string &trigger, const Actions &actions, const Action &onCheckComplete);
    void LookForFurtherSale();
    void OnGreetingEnded() { ++endedGreetings; }
    void OnPlayerChanging() { storefront = {}; }

    gs::Client &client;
    Tarrowby::TemplateSaleActionInstanceManager templateSales;
    DefaultCRMv3ActionStrategy strategy;
    // For the older campaigns, where the client has those.
    const std::unique_ptr<CRMManager> olderCampaigns;
    // The player has chosen something else meanwhile: what was asked for before that may not come over it.
    int32_t endedGreetings = 0;
    // They have asked before the campaigns were ready.
    std::vector<Action> waiting;
    // As the campaigns last said: on a slow line it is shown until they answer.
    Value storefront;
};

}
