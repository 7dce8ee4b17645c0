#pragma once

#include "Game/Campaigns/ICRMv3Manager.h"

namespace Tarrowby {

// Chooses which of the campaigns' actions to run.
class ICRMv3ActionStrategy {
public:
    virtual ~ICRMv3ActionStrategy() = default;
    // Runs the actions that it chooses, and disposes of the others.
    virtual void Run(const ICRMv3Manager::Actions &actions, Action whenComplete) = 0;

    static void DisposeOf(const ICRMv3Manager::Actions &actions);
};

// Runs the first suitable action, and disposes of the others. Not suitable are map badges, popups for another screen
// orientation, and sales if the player is under age.
class DefaultCRMv3ActionStrategy final : public ICRMv3ActionStrategy, public Target {
public:
    void Run(const ICRMv3Manager::Actions &actions, Action whenComplete) override;

private:
    using ActionPtr = std::shared_ptr<gs::crm::v3::actions::CustomerRelationshipAction>;

    static bool CanRun(const ActionPtr &action);
    void Start(const ActionPtr &action, Action whenComplete);
};

// Whether the action, or what it leads to, asks for money.
bool SellsSomething(const gs::crm::v3::actions::CustomerRelationshipAction &action);

}
