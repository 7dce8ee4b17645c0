/*
 * Runs the reward boost: it tracks the current timebox, grants a reward when a booster is used and
 * keeps the data for telling the player about the boost. Timebox events and the entry into a level
 * refresh timeboxState, which most other methods read. Coins and tickets are granted at once in
 * ApplyBoostReward, but moves wait until OnMovesArrived hears that the token has landed. The
 * manager also holds the registries through which the command handler finds buttons and binders.
 */
#include "Game/RewardBoost/BoostARewardManager.h"

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/BoostARewardData.h"
#include "Game/RewardBoost/BoostAReward.h"
#include "Game/RewardBoost/BoostARewardBinder.h"
#include "Game/Rewards/RewardKeys.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

BoostARewardManager::BoostARewardManager(const Config &config) : config(config) {
    Norvex::EventService &events = *Services::Event();
    // Start, update and end share one handler, because SetState looks up the current state afresh
    // and doesn't need to know what happened.
    events.AddEventHandler<TimeboxEventStartedEvent>(this, &BoostARewardManager::OnTimeboxChanged);
    events.AddEventHandler<TimeboxEventUpdatedEvent>(this, &BoostARewardManager::OnTimeboxChanged);
    events.AddEventHandler<TimeboxEventFinishedEvent>(this, &BoostARewardManager::OnTimeboxChanged);
    events.AddEventHandler<EnteringLevel>(this, &BoostARewardManager::OnEnteringLevel);
    events.AddEventHandler<MatchGame::LevelPreWinEvent>(this, &BoostARewardManager::OnLevelPreWin);
}

// Needs a user with this component, as neither is checked for null.
BoostARewardData &BoostARewardManager::Data() { return *ServiceRef<User>()->GetComponent<BoostARewardData>(); }

// --- Running boost ---

void BoostARewardManager::OnTimeboxChanged(AbstractTimeboxEventEvent &event) {
    // Events about other timeboxes are ignored, as is an event without a model.
    if (event.Model && std::ranges::count(config.timeboxEventTypes, event.Model->Id()) > 0)
        SetState();
}

void BoostARewardManager::OnEnteringLevel() {
    SetState();
    // Moves still in flight belong to the level that was left, so a late arrival must not add them
    // to the new one.
    movesOnTheirWay = 0;
}

void BoostARewardManager::SetState() {
    // The order in the configuration is the priority: the first active type wins. If none is
    // active, timeboxState keeps the result for the last type, which may be null or inactive.
    // Readers therefore can't take a non-null state for a running boost.
    for (const std::string &type : config.timeboxEventTypes) {
        timeboxState = ServiceRef<ITimeboxService>()->GetEvent(type);
        if (timeboxState && timeboxState->IsActive())
            return;
    }
}

bool BoostARewardManager::IsActive() const {
    if (!timeboxState || !timeboxState->IsActive())
        return false;
    // A running timebox isn't enough here: its event model must exist and be active too.
    const ServiceRef<IEventModelManager> events;
    const IEventModel *event = events ? events->GetEventById(timeboxState->Id()) : nullptr;
    return event && event->IsActive();
}

// --- Rewards of the boost ---

std::unique_ptr<BoostARewardCommand> BoostARewardManager::ApplyBoostReward(const std::string &booster) {
    if (!timeboxState || !timeboxState->IsActive())
        return nullptr;
    const std::string type = timeboxState->Id();
    // A missing amount counts as 0. The command is still made and the counter of won levels is
    // still reset.
    const int32_t amount = Lenient<int32_t>(timeboxState->Data(), "amount").value_or(0);
    auto command = std::make_unique<BoostARewardCommand>();
    // Moves are only announced here. The counter remembers how many tokens are under way, and the
    // balances stay 0 because moves have none to show.
    if (type == TimeboxEventType::BOOST_A_MOVE) {
        ++movesOnTheirWay;
        handlers.Add<BoostARewardDooberAnimCompleted>(this, &BoostARewardManager::OnMovesArrived);
        command->Set(booster, type, 0, 0, amount, 0);
    } else if (type == TimeboxEventType::BOOST_A_COIN || type == TimeboxEventType::BOOST_A_TICKET) {
        const std::string_view currency =
            type == TimeboxEventType::BOOST_A_COIN ? Store::Currencies::COINS : Store::Currencies::PRIZE_SHOP_TICKETS;
        const ICurrency *balance = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(currency);
        // The balance is read before and after the grant, so the command carries what the
        // inventory really holds. With 100 coins and an amount of 20 that is 100 and then 120.
        // Without such a currency both values are 0.
        const int32_t before = balance ? balance->Quantity() : 0;
        Reward(currency, amount);
        command->Set(booster, type, before, balance ? balance->Quantity() : 0, amount, 0);
    } else {
        // Leaves before the reset and the save below, so an unknown type changes nothing.
        return nullptr;
    }
    // Using the boost restarts the count of wins that DontShowFtueReminder compares with the
    // cooldown.
    Data().SetWonLevels(0);
    // Saves the reset together with any coins or tickets granted above.
    ServiceRef<User>()->ApplyChanges();
    return command;
}

void BoostARewardManager::OnMovesArrived(BoostARewardDooberAnimCompleted &event) {
    // A count of 0 means that the level has changed since the token left. The arrival then grants
    // nothing and just ends the subscription below.
    if (movesOnTheirWay > 0)
        --movesOnTheirWay, Reward(Rewards::GENERIC_MOVES_REWARD, event.Amount);
    if (movesOnTheirWay == 0)
        handlers.Remove();
}

// No popup shows these rewards, because the flying token does.
void BoostARewardManager::Reward(std::string_view key, int32_t quantity) {
    ServiceRef<IRewardService>()->Apply(RewardModel(std::string(key), quantity), this, IRewardService::UNSEEDED);
    // The rewards are found by their source, which is this object in both calls. The flow manager
    // is optional.
    if (const ServiceRef<IRewardFlowManager> flow; flow)
        flow->RemoveRewards(*this);
}

// --- Telling the player ---

void BoostARewardManager::OnLevelPreWin() { Data().SetWonLevels(Data().WonLevels() + 1); }

bool BoostARewardManager::CanShowFTUE() const {
    // Holds for a timebox that ends later than the last one recorded. After ResetStoredData has
    // stored an end of 5000, the same timebox gives false, and a later one that ends at 9000 gives
    // true.
    return timeboxState && Data().LastKnownStateEndTimestamp() < timeboxState->EndTime();
}

// With a cooldown of 3, the reminder is held back after 0, 1 and 2 wins and allowed from the third
// on.
bool BoostARewardManager::DontShowFtueReminder() const { return Data().WonLevels() < config.cooldown; }

void BoostARewardManager::ResetStoredData() {
    Data().SetWonLevels(0);
    // Marks the current timebox as known, so CanShowFTUE turns false for it. Without a timebox the
    // stored 0 lets the next one through.
    Data().SetLastKnownStateEndTimestamp(timeboxState ? timeboxState->EndTime() : 0);
    ServiceRef<User>()->ApplyChanges();
}

// --- Registered screen components ---

template <typename T>
void BoostARewardManager::Register(Registry<T> &registry, const std::string &key, T &entry) {
    // The first object keeps the key. Registering it again does nothing, while a different object
    // is logged as an error and left out.
    Ref<T> &taken = registry[key];
    if (!taken)
        taken = &entry;
    else if (taken.Get() != &entry)
        Services::GetLogger<BoostARewardManager>().Error("Another object is registered for {0} already", key);
}

template <typename T>
void BoostARewardManager::Unregister(Registry<T> &registry, const std::string &key, const T &entry) {
    // Compares the object as well as the key, so that one that was refused by Register can't
    // remove the rightful entry when it goes away.
    if (const auto found = registry.find(key); found != registry.end() && found->second.Get() == &entry)
        registry.erase(found);
}

template <typename Registry>
static auto FindRegistered(const Registry &registry, const std::string &key) {
    const auto found = registry.find(key);
    // Gives null for an unknown key, which BoostARewardCommandHandler answers by sending the
    // arrival event without a flight.
    return found == registry.end() ? nullptr : found->second.Get();
}

void BoostARewardManager::RegisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) {
    Register(components, timeboxEventType, binder);
}
void BoostARewardManager::UnregisterComponent(const std::string &timeboxEventType, BoostARewardBinder &binder) {
    Unregister(components, timeboxEventType, binder);
}
void BoostARewardManager::RegisterBooster(const std::string &boosterName, Component &button) {
    // Buttons are kept by booster name, apart from the binders, which are kept by event type.
    Register(boosters, boosterName, button);
}
void BoostARewardManager::UnregisterBooster(const std::string &boosterName, Component &button) {
    Unregister(boosters, boosterName, button);
}
BoostARewardBinder *BoostARewardManager::GetComponent(const std::string &timeboxEventType) const {
    return FindRegistered(components, timeboxEventType);
}
Component *BoostARewardManager::GetBoosterButton(const std::string &booster) const {
    return FindRegistered(boosters, booster);
}

void BoostARewardManager::Describe(TypeDescription<BoostARewardManager> type) {
    type.Interface<IBoostARewardManager>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(BoostARewardManager, "Tarrowby.BoostARewardManager")

void BoostARewardManagerInstaller::SetConfigurationObject() {
    // Passes on the list of types in its given order, which SetState uses as the priority.
    Services().SetServiceConfigurationObject<IBoostARewardManager>(
        std::make_shared<BoostARewardManager::Config>(timeboxEventTypes, cooldown));
}

void BoostARewardManagerInstaller::Describe(TypeDescription<BoostARewardManagerInstaller> type) {
    type.Base<AbstractServiceInstaller>()
        .Fields<&BoostARewardManagerInstaller::timeboxEventTypes, &BoostARewardManagerInstaller::cooldown>();
}
DESCRIBED_TYPE(BoostARewardManagerInstaller, "Tarrowby.BoostARewardManagerInstaller")

}
