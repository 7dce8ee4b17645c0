/*
 * Turns the backend's answers into records and works out what the answers don't state: whether a
 * competition runs, which reward belongs to a place, and how the players of a group rank. An
 * answer's FromObject reads its nested records in turn, and reading a group ends with ranking its
 * users. Times are compared with the servers' time, and this device's player is found by the id
 * that the client reports.
 */
#include "Engine/LiveEvents/Pvp/PVPRecords.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "GameServices/Client.h"

namespace Norvex {

// Reads a dictionary of records, and keeps its order. Any other kind of value is an error.
template <typename Record, typename Entry>
static void ReadRecords(const ConfigReader &reader, std::string_view key, ConfigMap<Entry> &records) {
    // The map is emptied only once the key is being read, and is then rebuilt. If it held a and b,
    // and the answer lists b and c, a is gone and b is a new object, so pointers to the old
    // entries must not be kept. Record is the class that is read, while Entry may be a pointer to
    // its interface.
    reader.ReadWith(key, [&records](const Value &value) {
        records.clear();
        if (const Dictionary entries = value.AsDictionary())
            for (const auto &[id, entry] : entries)
                records[std::string(id)] = ConfigReader::To<Record>(entry);
    });
}

// Unlike ReadRecords, this accepts a value of another kind and treats it as no data.
static Dictionary DictionaryOrNone(const Value &value) { return value.IsDictionary() ? value.AsDictionary() : nullptr; }

// --- Rewards ---

void FinalRewardInfo::FromObject(const Value &value) {
    RewardInfo::FromObject(value);
    ConfigReader(value).Read("from", from).Read("to", to);
}

void IntermediateRewardInfo::FromObject(const Value &value) {
    RewardInfo::FromObject(value);
    ConfigReader(value).Read("score", score);
}

void FinalReward::FromObject(const Value &value) {
    RewardInfo::FromObject(value);
    ConfigReader(value).Read("claimedAt", claimedAt).Read("ackedAt", ackedAt).Read("position", position);
}

// Uses the same keys for the times and the position as FromObject, so these values survive being
// written and read again.
Dictionary FinalReward::ToObj() const {
    const List paid;
    for (const RewardInfoData &reward : Rewards())
        paid.Add(Dictionary{{"type", reward.Type()}, {"amount", reward.Amount()}, {"data", reward.Data}});
    return {{"claimedAt", claimedAt}, {"ackedAt", ackedAt}, {"position", position}, {"rewards", paid}};
}

// --- Competitions ---

bool IPVPEvent::IsStandardized() const {
    // Only the presence of the key counts. Even a value of false makes the competition
    // standardized.
    const Dictionary data = Data();
    return data && data.Has(StandardizedEventsConstants::STANDARDIZED);
}

// The first range that covers the place wins. With ranges 0 to 1 and 1 to 3, place 2 gets the
// second reward and place 3 gets null. The result points into FinalRewards(), so it is valid only
// while that list is unchanged.
const FinalRewardInfo *IPVPEvent::FinalRewardFor(int32_t place) const {
    const auto &rewards = FinalRewards();
    const auto found =
        std::ranges::find_if(rewards, [&](const FinalRewardInfo &reward) { return reward.Covers(place); });
    return found == rewards.end() ? nullptr : &*found;
}

// With an endAssignmentTime of 1000 and an endTime of 2000, the event is inactive at 1000 and
// active at 1001. At 2000 no milliseconds are left, so it is expired, and only a standardized
// event stays active.
bool PVPEvent::IsActive() const {
    return (IsStandardized() || !IsExpired()) && endAssignmentTime < LastHeardTime::Now();
}
// Goes by the servers' time that was heard last, so that an event that is over doesn't come back without a connection.
bool PVPEvent::IsExpired() const { return LastHeardTime::MillisecondsLeft(endTime) < 1; }

void PVPEvent::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("startTime", startTime)
        .Read("endTime", endTime)
        .Read("minLevel", minLevel)
        .Read("groupSize", groupSize)
        .Read("endAssignmentTime", endAssignmentTime)
        .ReadAnew("finalRewards", finalRewards)
        .ReadAnew("intermediateRewards", intermediateRewards)
        .Read("className", className, As::ConvertedText)
        .ReadWith("data", [this](const Value &newData) { data = DictionaryOrNone(newData); });
}

void PVPUserDisplay::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("image", image, As::ConvertedText)
        .Read("name", name, As::ConvertedText)
        .ReadWith("data", [this](const Value &newData) { data = DictionaryOrNone(newData); });
}

// Position isn't read here, since PVPGroup::UpdatePositions sets it. The two values matter by
// their difference: from 100 to 130 is a progress of 30.
void PVPUser::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("initialVal", initialVal)
        .Read("currentVal", currentVal)
        .Read("joinPosition", joinPosition)
        .Read("display", display);
}

void PVPGroup::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("id", id, As::ConvertedText)
        .Read("bandId", bandId, As::ConvertedText)
        .Read("createdAt", createdAt)
        .Read("updatedAt", updatedAt)
        .Read("timezone", timezone, As::ConvertedText);
    ReadRecords<std::shared_ptr<PVPUser>>(reader, "users", users);
    ReadRecords<FinalReward>(reader, "finalRewards", finalRewards);
    ReadRecords<std::vector<RewardInfo>>(reader, "intermediateRewards", intermediateRewards);
    // Has to follow the reading of the users, because newly read users all start at position 0.
    UpdatePositions();
}

// Can be called again whenever progress has changed, as it rebuilds the whole order. If a has 10
// points and b and c have 30 each, listed in this order, then b gets place 0, c place 1 and a
// place 2.
void PVPGroup::UpdatePositions() {
    std::vector<std::pair<std::string, IPVPUser *>> ranking;
    for (const auto &[userId, user] : users)
        ranking.emplace_back(userId, user.get());
    // The sort must be stable, or users with equal progress could swap places between calls.
    std::ranges::stable_sort(ranking, std::greater(), [](const auto &member) { return member.second->Progress(); });
    positions.clear();
    for (const auto &[userId, user] : ranking) {
        // The size before the push is the number of players ranked ahead, and so the place counted
        // from 0, as FinalRewardInfo::Covers expects.
        user->SetPosition(int32_t(positions.size()));
        positions.push_back(userId);
    }
}

// An empty social id counts as none. The client is asked on each call, so the result can change
// when the player gains a social id. If there is neither id, the result is empty.
std::string PVPGroup::UserId() {
    const ServiceRef<gs::Client> client = Services::Client();
    const gs::OptionalText social = client->SocialId();
    return social && !social->empty() ? *social : client->ClientId().value_or("");
}

// The group owns the returned user. Reading a new "users" dictionary replaces him, so callers
// should ask again afterwards.
IPVPUser *PVPGroup::User() const {
    const std::shared_ptr<IPVPUser> *user = users.Find(UserId());
    return user ? user->get() : nullptr;
}

// --- Backend answers ---

void PVPEventResponse::FromObject(const Value &value) {
    // Each entry is read as a PVPEvent but stored by its interface, which is all that Events()
    // exposes.
    ReadRecords<std::shared_ptr<PVPEvent>>(ConfigReader(value), "events", events);
}

void PVPGetGroupResponse::FromObject(const Value &value) {
    ConfigReader(value).Read("savedAt", savedAt).Read("ackedAt", ackedAt).Read("group", group);
}

void PVPUpdateScoreResponse::FromObject(const Value &value) {
    ConfigReader(value).Read("group", group).Read("eventId", eventId, As::ConvertedText).ReadAnew("rewards", rewards);
}

void PVPClaimRewardResponse::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("eventId", eventId, As::ConvertedText)
        .Read("savedAt", savedAt)
        .Read("ackedAt", ackedAt)
        .Read("group", group)
        .Read("reward", reward);
}

// Each answer class is described together with the interface that other code uses in its place.
void PVPEventResponse::Describe(TypeDescription<PVPEventResponse> type) { type.Interface<IPVPEventResponse>(); }
void PVPGetGroupResponse::Describe(TypeDescription<PVPGetGroupResponse> type) {
    type.Interface<IPVPGetGroupResponse>();
}
void PVPUpdateScoreResponse::Describe(TypeDescription<PVPUpdateScoreResponse> type) {
    type.Interface<IPVPUpdateScoreResponse>();
}
void PVPClaimRewardResponse::Describe(TypeDescription<PVPClaimRewardResponse> type) {
    type.Interface<IPVPClaimRewardResponse>();
}
DESCRIBED_TYPE(PVPEventResponse, "Norvex.PVPEventResponse")
DESCRIBED_TYPE(PVPGetGroupResponse, "Norvex.PVPGetGroupResponse")
DESCRIBED_TYPE(PVPUpdateScoreResponse, "Norvex.PVPUpdateScoreResponse")
DESCRIBED_TYPE(PVPClaimRewardResponse, "Norvex.PVPClaimRewardResponse")

}
