/*
 * Turns user events into JSON and back, compares and copies them, and forwards their operations to
 * the shared service. This rests on the fields registered in the Describe functions: TreeOf walks
 * them to build a tree, from which text, equality and hash follow. Reading goes through
 * UserEventField, which lets rewards in an event's data replace the defined ones. The storage
 * directory and the serializer for data are shared by the whole process.
 */
#include "GemSdk/GemUserEvent.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Utils/DeterministicJsonSerializer.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "GemSdk/HostsideGemService.h"

namespace Kelvane::GemSdk {

namespace {

struct SharedByAllEvents {
    std::filesystem::path storageDirectory = "gemuserevent";
    CommonSdk::JsonSettings dataSerializer;
};
constinit ProcessWide<SharedByAllEvents> sharedByAllEvents;

Value TreeOf(const FieldType &type, const void *place, const CommonSdk::JsonSettings &settings) {
    return CommonSdk::Detail::WriteRecord(type, place, settings);
}
Value TreeOf(const GemUserEvent &evt) { return TreeOf(FieldType::Of<GemUserEvent>(), &evt, PlainWriter); }

// Replaces members of enumerations by their numbers, as in JSON.
void ReplaceMembers(const Value &tree, int depth = 0) {
    Json::CheckDepth(depth);
    const auto replace = [depth](Value &value) {
        if (value.Kind() == ValueKind::Enum)
            value = value.EnumNumber();
        else
            ReplaceMembers(value, depth + 1);
    };
    // AsDictionary and AsList give the tree's own containers, so entries are changed in place
    // although the tree is const. The caller must own the tree. A root that is itself an enum is
    // not replaced.
    if (tree.IsDictionary())
        for (const auto &[key, value] : tree.AsDictionary())
            replace(value);
    else if (tree.IsList())
        for (Value &value : tree.AsList())
            replace(value);
}

// Reads a user event, and then replaces its rewards by those in its data, if there are any.
class UserEventField final : public FieldType {
public:
    using AfterReading = void (GemUserEvent::*)();

    explicit UserEventField(AfterReading afterReading)
        : FieldType(typeid(GemUserEvent)),
          record(typeid(GemUserEvent), &Foundation::Detail::DescribedType<GemUserEvent>,
                 {[](const void *place) { return Value::Box(*static_cast<const GemUserEvent *>(place)); },
                  [](void *place, const Value &value) {
                      *static_cast<GemUserEvent *>(place) = Convert<GemUserEvent>(value);
                  }}),
          afterReading(afterReading) {}

    Value Get(const void *place) const override { return record.Get(place); }
    void Set(void *place, const Value &value) const override { record.Set(place, value); }
    bool Read(void *place, const Value &value, ReadContext &context) const override {
        // The hook runs after a successful read alone. Set and Copy skip it, so a copied event
        // keeps the rewards that it has.
        if (!record.Read(place, value, context))
            return false;
        (static_cast<GemUserEvent *>(place)->*afterReading)();
        return true;
    }
    Value Write(const void *place, WriteContext &context) const override { return record.Write(place, context); }
    void Copy(void *to, const void *from, CopyContext &context) const override { record.Copy(to, from, context); }
    Instance ObjectIn(void *place) const override { return record.ObjectIn(place); }

private:
    Foundation::Detail::RecordField record;
    AfterReading afterReading;
};

}

Dictionary GemUserEvent::MakeData(const FieldType &type, const void *data) {
    // Clone is needed because ReplaceMembers works in place and must not reach the caller's data.
    // An InProgress that is still an enum member in the tree becomes 3, for example, and is read
    // back as a number. Null passes the check below.
    const Value tree = TreeOf(type, data, DataSerializer()).Clone();
    if (!tree.IsNull() && !tree.IsDictionary())
        throw ArgumentError("The data of an event must be a JSON object");
    ReplaceMembers(tree);
    // Converts numbers to the types that reading gives, so that equal data compares as equal.
    return Json::Parse(Json::Stringify(tree)).AsDictionary();
}

void GemUserEvent::AssignCustomRewardsFromStateData() {
    // A missing key leaves the event alone, whereas a null under it removes the definition's
    // rewards and clears the player's. A map replaces the definition's rewards and decides which
    // of the player's stay: with a and b in Rewards and b and c in the data, b keeps its state, a
    // is dropped and c starts as unearned.
    const Value *const custom = Data ? Data.Find(REWARDS) : nullptr;
    if (!custom)
        return;
    try {
        Shared<GemEvent::RewardMap> rewards;
        // Fills a separate map first, so that unreadable rewards or a missing definition leave the
        // event as it was.
        if (!custom->IsNull())
            CommonSdk::PopulateFromTree(*custom, *(rewards = std::make_shared<GemEvent::RewardMap>()));
        Require(Event, "event definition").Rewards = rewards;
        if (!Rewards)
            Rewards = std::make_shared<RewardMap>();
        if (!rewards)
            return Rewards->clear();
        RewardMap kept;
        for (const auto &[id, reward] : *Rewards)
            if (rewards->contains(id))
                kept[id] = reward;
        for (const auto &[id, reward] : *rewards)
            kept[id];
        *Rewards = kept;
    } catch (...) {
        // The error goes no further than the log, so bad custom rewards do not keep the event from
        // being read.
        CommonSdk::LoggerManager::GetLogger("Kelvane.GemSdk.GemService")
            .Error(std::current_exception(), "Failed to assign custom rewards");
    }
}

GemUserEventPtr GemUserEvent::DeepCopy() const {
    const auto copy = std::make_shared<GemUserEvent>();
    CopyContext context;
    FieldType::Of<GemUserEvent>().Copy(copy.get(), this, context);
    // Offline is no described field, so the copy above misses it, as would any other member left
    // out of Describe. For the same reason it plays no part in comparisons.
    copy->Offline = Offline;
    return copy;
}

std::string GemUserEvent::DeterministicJson() const {
    using Serializer = CommonSdk::DeterministicJsonSerializer;
    return Serializer(TreeOf(*this), Serializer::ThingToDo::SerializeOnly).ToString();
}

bool GemUserEvent::operator==(const GemUserEvent &other) const {
    // Nearly all events that are compared are identical, so the quick comparison comes first.
    const Value mine = TreeOf(*this), others = TreeOf(other);
    return mine == others || DeterministicJson() == other.DeterministicJson();
}

// Uses the text to which operator== falls back, so events that differ just in the order of keys
// share a hash. It follows the content, so an event must not change while it is a key in a hash
// container.
size_t GemUserEvent::GetHashCode() const { return std::hash<std::string>()(DeterministicJson()); }

std::string GemUserEvent::ToString() const { return Json::Stringify(TreeOf(*this)); }

GemUserEventFuture GemUserEvent::Start() { return HostsideGemService::Service()->Start(shared_from_this()); }
GemUserEventFuture GemUserEvent::Complete() { return HostsideGemService::Service()->Complete(shared_from_this()); }
GemUserEventFuture GemUserEvent::UpdateScore(const std::string &scoreId, int32_t value) {
    return HostsideGemService::Service()->UpdateScore(shared_from_this(), scoreId, value);
}
// UpdateData passes a lambda that refers to its caller's data, so makeData has to be called before
// this function returns and must not be stored.
GemUserEventFuture GemUserEvent::UpdateDataTree(const std::function<Dictionary()> &makeData) {
    return HostsideGemService::Service()->UpdateDataTree(shared_from_this(), makeData);
}
GemUserEventFuture GemUserEvent::ClaimReward(const std::string &rewardId) {
    return HostsideGemService::Service()->ClaimReward(shared_from_this(), rewardId);
}
GemUserEventFuture GemUserEvent::ClaimRewards(const std::vector<std::string> &rewardIds) {
    return HostsideGemService::Service()->ClaimRewards(shared_from_this(), rewardIds);
}

const std::filesystem::path &GemUserEvent::StorageDirectory() { return sharedByAllEvents.Get().storageDirectory; }
void GemUserEvent::SetStorageDirectory(std::filesystem::path directory) {
    sharedByAllEvents.Get().storageDirectory = std::move(directory);
}
// Joins without a check, and an absolute path would replace the directory. HandleUnableToGrabEvent
// therefore tests the uuid with OfflineEvents::IsFileName before it reads.
std::filesystem::path GemUserEvent::OfflineFilepathBuilder(std::string_view eventUuid) {
    return StorageDirectory() / eventUuid;
}

const CommonSdk::JsonSettings &GemUserEvent::DataSerializer() { return sharedByAllEvents.Get().dataSerializer; }
void GemUserEvent::SetDataSerializer(const CommonSdk::JsonSettings &settings) {
    sharedByAllEvents.Get().dataSerializer = settings;
}

void GemUserEventReward::Describe(TypeDescription<GemUserEventReward> type) {
    type.Field<&GemUserEventReward::AwardedAt>("awardedAt")
        .Field<&GemUserEventReward::Claimed>("claimed")
        .Field<&GemUserEventReward::ClaimedAt>("claimedAt");
}

void GemUserEventPvpUser::Describe(TypeDescription<GemUserEventPvpUser> type) {
    type.Field<&GemUserEventPvpUser::Data>("data").Field<&GemUserEventPvpUser::Scores>("scores");
}

void GemUserEventPvpGroup::Describe(TypeDescription<GemUserEventPvpGroup> type) {
    type.Field<&GemUserEventPvpGroup::Users>("users");
}

void GemUserEventPvp::Describe(TypeDescription<GemUserEventPvp> type) {
    type.Field<&GemUserEventPvp::FinalPosition>("finalPosition")
        .Field<&GemUserEventPvp::BucketId>("bucketId")
        .Field<&GemUserEventPvp::GroupId>("groupId")
        .Field<&GemUserEventPvp::Groups>("groups");
}

// These names are the keys in the JSON for the service and for files, so changing one loses that
// field in what was written before. PatchSerializeContractResolver repeats some of them and must
// follow.
void GemUserEvent::Describe(TypeDescription<GemUserEvent> type) {
    type.Field<&GemUserEvent::Id>("eventId")
        .Field<&GemUserEvent::Uuid>("eventUUID")
        .Field<&GemUserEvent::State>("state")
        .Field<&GemUserEvent::Scores>("scores")
        .Field<&GemUserEvent::Pvp>("pvp")
        .Field<&GemUserEvent::Rewards>("rewards")
        .Field<&GemUserEvent::Event>("event")
        .Field<&GemUserEvent::Data>("data")
        .Field<&GemUserEvent::CreatedAt>("createdAt")
        .Field<&GemUserEvent::StartedAt>("startedAt")
        .Field<&GemUserEvent::StartsAt>("startsAt")
        .Field<&GemUserEvent::UpdatedAt>("updatedAt")
        .Field<&GemUserEvent::EndsAt>("endsAt")
        .Field<&GemUserEvent::CompletedAt>("completedAt");
}

// The request queue also puts these names into its query for events.
DESCRIBED_ENUM(GemUserEventState, "Kelvane.GemSdk.GemUserEventState", {"Upcoming", GemUserEventState::Upcoming},
               {"Ready", GemUserEventState::Ready}, {"AwaitingGroup", GemUserEventState::AwaitingGroup},
               {"InProgress", GemUserEventState::InProgress}, {"Completed", GemUserEventState::Completed},
               {"Rewarded", GemUserEventState::Rewarded})

}

const FieldType &Foundation::Detail::FieldKind<Kelvane::GemSdk::GemUserEvent>::Get() {
    using Kelvane::GemSdk::GemUserEvent;
    // Built once, at first use. The friend declaration in GemUserEvent lets this function pass the
    // private hook.
    static const Kelvane::GemSdk::UserEventField type(&GemUserEvent::AssignCustomRewardsFromStateData);
    return type;
}
