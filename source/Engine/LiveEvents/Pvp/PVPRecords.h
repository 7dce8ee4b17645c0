#pragma once

#include "Engine/Rewards/RewardInfo.h"
#include "Engine/Services/Configuration/ConfigMap.h"

// The backend's data about competitions. Fields that are missing in an answer keep their values. Other code uses only
// the interfaces, since a game can replace the classes by subclasses.
namespace Norvex {

// --- Rewards ---

// The reward for the places from "from" up to, but without, "to". The first place is 0.
struct FinalRewardInfo final : RewardInfo {
    int32_t from = 0;
    int32_t to = 0;

    bool Covers(int32_t place) const { return from <= place && place < to; }
    void FromObject(const Value &value) override;
};
// The reward for reaching a score during the event.
struct IntermediateRewardInfo final : RewardInfo {
    int32_t score = 0;

    void FromObject(const Value &value) override;
};

// A player's reward at the end. The backend sets the times; 0 means not yet.
struct FinalReward final : RewardInfo {
    int64_t claimedAt = 0;
    int64_t ackedAt = 0;
    int32_t position = 0;

    void FromObject(const Value &value) override;
    Dictionary ToObj() const;
};
// What the player has earned by a new score.
struct IntermediateReward final : RewardInfo {};

// --- Competitions ---

// A competition. Its times are Unix milliseconds.
class IPVPEvent {
public:
    virtual ~IPVPEvent() = default;
    virtual int64_t StartTime() const = 0;
    virtual int64_t EndTime() const = 0;
    virtual int32_t MinLevel() const = 0;
    virtual int32_t GroupSize() const = 0;
    // Until this time, players are put into groups. The event itself runs only afterwards.
    virtual int64_t EndAssignmentTime() const = 0;
    virtual const std::vector<FinalRewardInfo> &FinalRewards() const = 0;
    virtual const std::vector<IntermediateRewardInfo> &IntermediateRewards() const = 0;
    // The name of the class of the event's model.
    virtual const std::string &ClassName() const = 0;
    // Whether the event runs: from EndAssignmentTime to EndTime, and also afterwards if IsStandardized().
    virtual bool IsActive() const = 0;
    virtual bool IsExpired() const = 0;
    // The designers' settings of the event; may be null.
    virtual Dictionary Data() const = 0;

    // Whether the player decides when the event starts for him.
    bool IsStandardized() const;
    // Returns null if the place earns nothing.
    const FinalRewardInfo *FinalRewardFor(int32_t place) const;
};

class IPVPUserDisplay {
public:
    virtual ~IPVPUserDisplay() = default;
    virtual const std::string &Image() const = 0;
    // May be null.
    virtual Dictionary Data() const = 0;
    virtual const std::string &Name() const = 0;
};

class IPVPUser {
public:
    virtual ~IPVPUser() = default;
    // The player's progress since he joined the event.
    virtual int32_t Progress() const = 0;
    virtual int32_t JoinPosition() const = 0;
    // The player's place in the group; 0 is the first.
    virtual int32_t Position() const = 0;
    virtual void SetPosition(int32_t position) = 0;
    // Null for a player who isn't shown.
    virtual const IPVPUserDisplay *Display() const = 0;
};

// The players who compete with each other. All maps are by the players' ids.
class IPVPGroup {
public:
    using Members = ConfigMap<std::shared_ptr<IPVPUser>>;

    virtual ~IPVPGroup() = default;
    virtual const std::string &Id() const = 0;
    virtual const std::string &BandId() const = 0;
    virtual int64_t CreatedAt() const = 0;
    virtual int64_t UpdatedAt() const = 0;
    virtual const std::string &Timezone() const = 0;
    virtual const Members &Users() const = 0;
    virtual ConfigMap<FinalReward> &FinalRewards() = 0;
    virtual const ConfigMap<std::vector<RewardInfo>> &IntermediateRewards() const = 0;
    // Ranks the users by their progress. Users with the same progress keep the backend's order.
    virtual void UpdatePositions() = 0;
    // Returns the player of this device, or null if he isn't in the group.
    virtual IPVPUser *User() const = 0;
};

class PVPEvent : public IPVPEvent, public IFromObject {
public:
    int64_t StartTime() const override { return startTime; }
    int64_t EndTime() const override { return endTime; }
    int32_t MinLevel() const override { return minLevel; }
    int32_t GroupSize() const override { return groupSize; }
    int64_t EndAssignmentTime() const override { return endAssignmentTime; }
    const std::vector<FinalRewardInfo> &FinalRewards() const override { return finalRewards; }
    const std::vector<IntermediateRewardInfo> &IntermediateRewards() const override { return intermediateRewards; }
    const std::string &ClassName() const override { return className; }
    bool IsActive() const override;
    bool IsExpired() const override;
    Dictionary Data() const override { return data; }

    void FromObject(const Value &value) override;

private:
    int64_t startTime = 0;
    int64_t endTime = 0;
    int32_t minLevel = 0;
    int32_t groupSize = 0;
    int64_t endAssignmentTime = 0;
    std::vector<FinalRewardInfo> finalRewards;
    std::vector<IntermediateRewardInfo> intermediateRewards;
    std::string className;
    Dictionary data = nullptr;
};

class PVPUserDisplay : public IPVPUserDisplay, public IFromObject {
public:
    const std::string &Image() const override { return image; }
    Dictionary Data() const override { return data; }
    const std::string &Name() const override { return name; }

    void FromObject(const Value &value) override;

protected:
    std::string name;

private:
    std::string image;
    Dictionary data = nullptr;
};

// The name and picture of a rival that testers have made up.
class PVPTestUserDisplay final : public PVPUserDisplay {
public:
    void SetName(std::string newName) { name = std::move(newName); }
};

class PVPUser : public IPVPUser, public IFromObject {
public:
    int32_t Progress() const override { return currentVal - initialVal; }
    int32_t JoinPosition() const override { return joinPosition; }
    int32_t Position() const override { return position; }
    void SetPosition(int32_t newPosition) override { position = newPosition; }
    const IPVPUserDisplay *Display() const override { return display ? &*display : nullptr; }

    void FromObject(const Value &value) override;

private:
    int32_t initialVal = 0;
    int32_t currentVal = 0;
    int32_t joinPosition = 0;
    int32_t position = 0;
    std::optional<PVPUserDisplay> display;
};

class PVPGroup : public IPVPGroup, public IFromObject {
public:
    const std::string &Id() const override { return id; }
    const std::string &BandId() const override { return bandId; }
    int64_t CreatedAt() const override { return createdAt; }
    int64_t UpdatedAt() const override { return updatedAt; }
    const std::string &Timezone() const override { return timezone; }
    const Members &Users() const override { return users; }
    ConfigMap<FinalReward> &FinalRewards() override { return finalRewards; }
    const ConfigMap<std::vector<RewardInfo>> &IntermediateRewards() const override { return intermediateRewards; }
    void UpdatePositions() override;
    IPVPUser *User() const override;

    // Returns the id that the player of this device has in groups: his social id, or the client id if he has none.
    static std::string UserId();

    void FromObject(const Value &value) override;

private:
    std::string id;
    std::string bandId;
    int64_t createdAt = 0;
    int64_t updatedAt = 0;
    std::string timezone;
    Members users;
    ConfigMap<FinalReward> finalRewards;
    ConfigMap<std::vector<RewardInfo>> intermediateRewards;
    // The ids of the players, in the order of their places.
    std::vector<std::string> positions;
};

// --- Backend answers ---

class IPVPEventResponse : public IFromObject {
public:
    using EventMap = ConfigMap<std::shared_ptr<IPVPEvent>>;
    virtual const EventMap &Events() const = 0;
};
class IPVPGetGroupResponse : public IFromObject {
public:
    // Null if the answer has no group. This also holds for the other classes of answers.
    virtual std::shared_ptr<IPVPGroup> Group() const = 0;
    virtual int64_t SavedAt() const = 0;
    virtual int64_t AckedAt() const = 0;
};
class IPVPUpdateScoreResponse : public IFromObject {
public:
    virtual const std::string &EventId() const = 0;
    virtual std::shared_ptr<IPVPGroup> Group() const = 0;
    virtual const std::vector<IntermediateReward> &Rewards() const = 0;
};
class IPVPClaimRewardResponse : public IFromObject {
public:
    virtual const std::string &EventId() const = 0;
    virtual std::shared_ptr<IPVPGroup> Group() const = 0;
    virtual int64_t SavedAt() const = 0;
    virtual int64_t AckedAt() const = 0;
    virtual const FinalReward &Reward() const = 0;
};

class PVPEventResponse : public IPVPEventResponse {
public:
    const EventMap &Events() const override { return events; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PVPEventResponse> type);

private:
    EventMap events;
};

class PVPGetGroupResponse : public IPVPGetGroupResponse {
public:
    std::shared_ptr<IPVPGroup> Group() const override { return group; }
    int64_t SavedAt() const override { return savedAt; }
    int64_t AckedAt() const override { return ackedAt; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PVPGetGroupResponse> type);

private:
    int64_t savedAt = 0;
    int64_t ackedAt = 0;
    std::shared_ptr<PVPGroup> group;
};

class PVPUpdateScoreResponse : public IPVPUpdateScoreResponse {
public:
    const std::string &EventId() const override { return eventId; }
    std::shared_ptr<IPVPGroup> Group() const override { return group; }
    const std::vector<IntermediateReward> &Rewards() const override { return rewards; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PVPUpdateScoreResponse> type);

private:
    std::shared_ptr<PVPGroup> group;
    std::string eventId;
    std::vector<IntermediateReward> rewards;
};

class PVPClaimRewardResponse : public IPVPClaimRewardResponse {
public:
    const std::string &EventId() const override { return eventId; }
    std::shared_ptr<IPVPGroup> Group() const override { return group; }
    int64_t SavedAt() const override { return savedAt; }
    int64_t AckedAt() const override { return ackedAt; }
    const FinalReward &Reward() const override { return reward; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PVPClaimRewardResponse> type);

private:
    std::string eventId;
    int64_t savedAt = 0;
    int64_t ackedAt = 0;
    std::shared_ptr<PVPGroup> group;
    FinalReward reward;
};

}
