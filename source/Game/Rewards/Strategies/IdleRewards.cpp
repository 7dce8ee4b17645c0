/*
 * Finds pictures for unknown rewards, and calculates dynamic rewards by calling a method that is
 * known only by name. DynamicReward builds the type's name from its fields, gets an object of that
 * type, calls the method with the count, and unpacks the answer into RewardModels.
 */
#include "Game/Rewards/Strategies/IdleRewards.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;

WeakReference NoOpRewardStrategy::GetAsset(std::string_view assetKey) const {
    if (const RewardAsset *asset = FindAsset(assets, assetKey))
        return asset->Value;
    Console::Error(Format("No asset exists with key {0}! in RewardStrategy {1}", assetKey, key));
    return fallbackAsset;
}

// Calls the type's method `name`. Returns its result, or null if there is no such method.
static Value CallForRewards(const Type &type, const std::string &name, int32_t count) {
    Services &services = Services::Container();
    // Prefers the registered service, which may hold state, and creates an object only if there is
    // none.
    const ServiceObject object =
        services.HasService(type) ? services.Resolve(type) : ServiceObject(type.Create(), type);
    const Method *method = object ? object.Class()->FindMethod(name) : nullptr;
    const Value argument = count;
    // The method may be declared in a base class, so the object is first converted to the
    // declaring type.
    return method ? method->call(object.As(*method->declarer).get(), {&argument, 1}) : Value();
}

std::optional<RewardModels> DynamicReward::Generate(int32_t count) const {
    // For example, "A.B", "C" and "M" give "A.B.C,M". Without a module name, the comma is left
    // out, too.
    const Type *type = Type::Find(typeNamespace + "." + serviceType + (assemblyName.empty() ? "" : "," + assemblyName));
    Value answer;
    if (type)
        Guarded([&] { answer = CallForRewards(*type, funcName, count); });
    // A missing type or method, or a failed call, leaves the answer null, and so ends here.
    if (!answer.IsList())
        return std::nullopt;
    RewardModels rewards;
    for (const Value &item : answer.AsList()) {
        const RewardModel *reward = item.Unbox<RewardModel>();
        // One item of another type discards the whole answer, so a caller doesn't get part of the
        // rewards. An empty list is valid, and gives no rewards.
        if (!reward)
            return std::nullopt;
        rewards.push_back(*reward);
    }
    return rewards;
}

void NoOpReward::Describe(TypeDescription<NoOpReward> type) { type.Base<RewardStrategy>(); }
DESCRIBED_TYPE(NoOpReward, "Tarrowby.NoOpReward")

void NoOpRewardStrategy::Describe(TypeDescription<NoOpRewardStrategy> type) {
    type.Base<NoOpReward>().Fields<&NoOpRewardStrategy::fallbackAsset>();
}
DESCRIBED_TYPE(NoOpRewardStrategy, "Tarrowby.NoOpRewardStrategy")

void DynamicReward::Describe(TypeDescription<DynamicReward> type) {
    using Self = DynamicReward;
    type.Base<NoOpReward>().Fields<&Self::serviceType, &Self::typeNamespace, &Self::assemblyName, &Self::funcName>();
}
DESCRIBED_TYPE(DynamicReward, "Tarrowby.DynamicReward")

}
