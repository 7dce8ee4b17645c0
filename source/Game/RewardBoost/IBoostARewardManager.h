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

// While a boost runs, each booster that the player uses on the board brings coins, tickets or moves.
class IBoostARewardManager {
public:
    virtual ~IBoostARewardManager() = default;
    // Of the running boost: "BoostACoin", "BoostAMove" or "BoostATicket". Else one that isn't active, or none.
    virtual std::shared_ptr<Norvex::ITimeboxEventModel> TimeboxState() const = 0;
    // The player hasn't been told of this boost yet.
    virtual bool CanShowFTUE() const = 0;
    // He has been told only a few wins ago.
    virtual bool DontShowFtueReminder() const = 0;
    virtual bool IsActive() const = 0;

    // Grants the reward of the boost that is running, and tells how to show that. None without such a boost.
    virtual std::unique_ptr<BoostARewardCommand> ApplyBoostReward(const std::string &booster) = 0;

    // Between which the reward flies; none where the screen lacks them. Each name has one at a time.
    virtual void RegisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) = 0;
    virtual void UnregisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) = 0;
    virtual void RegisterBooster(const std::string &boosterName, Hostside::Component &button) = 0;
    virtual void UnregisterBooster(const std::string &boosterName, Hostside::Component &button) = 0;
    virtual BoostARewardBinder *GetComponent(const std::string &timeboxEventType) const = 0;
    virtual Hostside::Component *GetBoosterButton(const std::string &booster) const = 0;

    virtual bool CanShowTutorial() = 0;
    // Chooses the boost that runs now.
    virtual void SetState() = 0;
    // The player is being told of the boost.
    virtual void ResetStoredData() = 0;
};

}
