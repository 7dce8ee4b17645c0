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
    // The timebox of the running boost: "BoostACoin", "BoostAMove" or "BoostATicket". If no boost is running, null or a
    // timebox that isn't active.
    virtual std::shared_ptr<Norvex::ITimeboxEventModel> TimeboxState() const = 0;
    // Whether the player still has to be told of this boost.
    virtual bool CanShowFTUE() const = 0;
    // Whether it is too early to remind the player of this boost, as he has won too few levels since the last time.
    virtual bool DontShowFtueReminder() const = 0;
    virtual bool IsActive() const = 0;

    // Grants the reward of the running boost, and returns the command that shows it. Null without such a boost.
    virtual std::unique_ptr<BoostARewardCommand> ApplyBoostReward(const std::string &booster) = 0;

    // Register the two ends of a reward's flight, from a booster's button to a timebox's binder. Either end may be
    // missing. No booster can have two buttons at a time, and no timebox two binders.
    virtual void RegisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) = 0;
    virtual void UnregisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) = 0;
    virtual void RegisterBooster(const std::string &boosterName, Hostside::Component &button) = 0;
    virtual void UnregisterBooster(const std::string &boosterName, Hostside::Component &button) = 0;
    virtual BoostARewardBinder *GetComponent(const std::string &timeboxEventType) const = 0;
    virtual Hostside::Component *GetBoosterButton(const std::string &booster) const = 0;

    virtual bool CanShowTutorial() = 0;
    // Finds out which boost is running.
    virtual void SetState() = 0;
    // Notes that the player has been told of the running boost. Restarts the count of wins until the next reminder.
    virtual void ResetStoredData() = 0;
};

}
