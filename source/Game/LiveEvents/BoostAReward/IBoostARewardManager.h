#pragma once

#include <memory>
#include <string>

namespace Hostside {
class Component;
}

namespace Norvex {
class ITimeboxEventModel;
}

namespace Tarrowby {

class BoostARewardBinder;
class BoostARewardCommand;

// Lets the use of a booster count for a live event.
class IBoostARewardManager {
public:
    virtual ~IBoostARewardManager() = default;
    virtual bool CanShowTutorial() = 0;
    // "BoostACoin", "BoostAMove" or "BoostATicket"; or none.
    virtual std::shared_ptr<Norvex::ITimeboxEventModel> TimeboxState() const = 0;
    // Forgets how far the player has come in the event.
    virtual void ResetStoredData() = 0;

    // Grants the reward of the event that is running, and tells how to show that. None without such an event.
    virtual std::unique_ptr<BoostARewardCommand> ApplyBoostReward(const std::string &booster) = 0;

    // Between which the reward flies; none where the screen lacks them.
    virtual Hostside::Component *GetBoosterButton(const std::string &booster) const = 0;
    virtual BoostARewardBinder *GetComponent(const std::string &timeboxEventType) const = 0;
    virtual void RegisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) = 0;
    virtual void UnregisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) = 0;
};

}
