#pragma once

#include "Game/Campaigns/CRMv3ActionStrategy.h"
#include "Game/Campaigns/IStorefrontCampaigns.h"
#include "Game/Campaigns/TemplateSaleActionInstanceManager.h"

namespace gs {
class Client;
}

namespace Tarrowby {

class CRMManager;

// Asks the campaign service at the game's triggers, and runs the actions that it answers. The game doesn't wait long
// for an answer.
class CRMv3Manager final : public ICRMv3Manager, public IStorefrontCampaigns, public Target {
public:
    // In seconds. Answers that come later are not shown.
    static constexpr float PATIENCE = 3;

    explicit CRMv3Manager(gs::Client &client);
    ~CRMv3Manager() override;

    // Whether the configuration root "crm" switches campaigns on for the player's level.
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
    // Shows nothing if gs::Client is set up for the newer campaigns.
    const std::unique_ptr<CRMManager> olderCampaigns;
    // How often a greeting (Greeting.h) was cut short, such as by a tap on a badge. Answers to requests from before
    // that are dropped.
    int32_t endedGreetings = 0;
    // Requests from before the campaigns were ready.
    std::vector<Action> waiting;
    // What the campaigns last had for sale. It is shown again if their next answer is late or fails.
    Value storefront;
};

}
