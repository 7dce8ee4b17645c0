/*
 * Reads payout tables and fallbacks from the configuration and hands them to the reward service.
 * Reading and registering are separate steps, because a configuration can arrive before the
 * service is known. FromObject stores what it read in payoutTables and fallbacks, and
 * UpdateRewardService moves both to the service, or leaves them waiting while RewardService is
 * null. The handler sets the service once the app is initialised and calls UpdateRewardService
 * again, which delivers whatever was waiting.
 */
#include "Game/Rewards/Roots/CentralRewardsConfig.h"

#include "Game/Rewards/Tables/PayoutTables.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace Norvex;

void FallbackInfo::ToRewardInfo::FromObject(const Value &value) {
    ConfigReader(value).ReadDefaulted("tKey", tKey).ReadDefaulted("ratio", ratio);
}

void FallbackInfo::Context::FromObject(const Value &value) {
    ConfigReader(value).ReadDefaulted("ctxType", ctxType).Read("toInfo", toInfo);
}

void FallbackInfo::FromObject(const Value &value) {
    ConfigReader(value).ReadDefaulted("fKey", fKey).Read("toInfo", toInfo).Read("ctx", ctx);
}

// Reads one table and files it under the key that the table itself names. The caller passes the
// same map for both lists, so a key may not appear in one list and again in the other.
template <typename Table>
static void AddConfiguredTable(ConfigMap<IRewardService::Strategy> &tables, const Value &value) {
    const std::shared_ptr<Table> table = CreateAsset<Table>();
    table->FromObject(value);
    if (table->Key().empty())
        throw MissingKeyError("A payout table has no \"Key\"");
    if (tables.contains(table->Key()))
        throw DuplicateKeyError("The payout table " + table->Key() + " is there twice");
    tables[table->Key()] = table;
}

void CentralRewardsConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    List weighted, lists;
    reader.Read("payoutTables", weighted).Read("payoutListTables", lists);
    // The tables gather in a local map, so an exception from a later table leaves payoutTables as
    // it was.
    ConfigMap<IRewardService::Strategy> tables;
    for (const Value &table : weighted)
        AddConfiguredTable<DefaultPayoutTable>(tables, table);
    for (const Value &table : lists) {
        // The test for "Value" comes first, because an entry that has it is a dictionary too and
        // would otherwise become a plain ListPayoutTable. Entries that are not dictionaries are
        // skipped.
        if (ConfigReader(table).Find("Value"))
            AddConfiguredTable<ListPayoutTableWithValue>(tables, table);
        else if (table.IsDictionary())
            AddConfiguredTable<ListPayoutTable>(tables, table);
    }
    payoutTables = std::move(tables);
    reader.ReadAnew("fallbacks", fallbacks);
    // IsValid looks only at the outer toInfo, so an entry whose targets are all under ctx is
    // dropped too.
    std::erase_if(fallbacks, [](const FallbackInfo &fallback) { return !fallback.IsValid(); });
    UpdateRewardService();
}

void CentralRewardsConfig::UpdateRewardService() {
    if (!RewardService)
        return;
    // The exchange empties the member, so each table is handed over once. Tables go before
    // fallbacks, because RegisterFallback looks its targets up in the service.
    for (const auto &[key, table] : std::exchange(payoutTables, {}))
        RewardService->Replace(key, table);
    for (const FallbackInfo &fallback : std::exchange(fallbacks, {})) {
        RegisterFallback(fallback.fKey, fallback.toInfo, {});
        // An entry without targets under ctx registers nothing here, since RegisterFallback
        // returns at once for an empty list.
        RegisterFallback(fallback.fKey, fallback.ctx.toInfo, fallback.ctx.ctxType);
    }
}

void CentralRewardsConfig::RegisterFallback(const std::string &fromKey,
                                            const std::vector<FallbackInfo::ToRewardInfo> &targets,
                                            const std::string &context) const {
    if (targets.empty())
        return;
    std::vector<ToRewardInfo> usable;
    for (const auto &[key, ratio] : targets) {
        // Leaves out targets that the service doesn't know as a RewardStrategy, and those whose
        // ratio isn't positive. Of "Coins" with 50 and another target with 0, only "Coins" can
        // remain.
        if (auto *strategy = dynamic_cast<RewardStrategy *>(RewardService->GetReward(key)); strategy && ratio > 0)
            usable.push_back({strategy, ratio});
    }
    RewardService->ReplaceFallback(fromKey, usable, context);
}

void CentralRewardsConfig::Describe(TypeDescription<CentralRewardsConfig> type) {
    type.Mark(ConfigRootAttribute{"centralizedRewards"});
}
DESCRIBED_TYPE(CentralRewardsConfig, "Tarrowby.CentralRewardsConfig")

// Sets the configuration's RewardService once the app is initialised.
class CentralRewardsConfigHandler final : public ConfigRootHandler<CentralRewardsConfig> {
public:
    void Initialize(const Dictionary &config) override {
        ConfigRootHandler::Initialize(config);
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &CentralRewardsConfigHandler::OnAppInitialized));
    }

    static void Describe(TypeDescription<CentralRewardsConfigHandler> type) {
        type.Base<ConfigRootHandler<CentralRewardsConfig>>();
    }

private:
    void OnAppInitialized() {
        // Removing the delegate first makes this run once. The service must be set before the
        // update, which does nothing while it is null.
        RootProjectContext::OnAppInitialized().Remove(Delegate(this, &CentralRewardsConfigHandler::OnAppInitialized));
        Data()->RewardService = ServiceRef<IRewardService>().Get();
        Data()->UpdateRewardService();
    }
};
DESCRIBED_TYPE(CentralRewardsConfigHandler, "Tarrowby.CentralRewardsConfigHandler")

}
