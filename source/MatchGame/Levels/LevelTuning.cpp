/*
 * Collects the tuning data of a level from a configured list of adapters, and reads tuning
 * thresholds from dictionaries. The installer at the end passes the configured definitions to
 * LevelTuningManager, which turns them into adapters once the app is initialised. From then on,
 * Apply asks each adapter for its record and keeps the list until the next level. The
 * ReadThreshold functions use none of this state.
 */
#include "MatchGame/Levels/LevelTuning.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace MatchGame {

// Without a blockade service no callback is registered, and there are no adapters until somebody
// else calls InitializeAdapters.
LevelTuningManager::LevelTuningManager(const LevelTuningManagerData &data) : data(data) {
    if (const auto blockade = Norvex::Services::Blockade())
        blockade->WhenNotBlocked(Norvex::BlockadeType::AppInitialized,
                                 Delegate(this, &LevelTuningManager::InitializeAdapters));
}

// Adds to the list without clearing it, so a second call would create every adapter twice. Empty
// references are skipped, but CreateAdapter must not return null, since Apply and GetAdapter
// dereference each entry.
void LevelTuningManager::InitializeAdapters() {
    for (const Ref<LevelTuningAdapterDefinition> &definition : data.adapterDefinitions) {
        if (definition)
            adapters.push_back(definition->CreateAdapter());
    }
}

// Returns the manager's own list, which the next call clears and fills again. Whoever needs a
// record for longer must hold its shared pointer.
const TuningDataList &LevelTuningManager::Apply(int32_t levelId) {
    tuningDataForLevel.clear();
    for (const std::unique_ptr<ILevelTuningAdapter> &adapter : adapters) {
        if (std::shared_ptr<TuningData> record = adapter->Apply(levelId))
            tuningDataForLevel.push_back(std::move(record));
    }
    return tuningDataForLevel;
}

ILevelTuningAdapter *LevelTuningManager::GetAdapter(const std::type_info &type) const {
    for (const std::unique_ptr<ILevelTuningAdapter> &adapter : adapters) {
        // Through a reference to a polymorphic class, typeid gives the class of the object itself,
        // so an adapter derived from the wanted class doesn't match.
        const ILevelTuningAdapter &candidate = *adapter;
        if (typeid(candidate) == type)
            return adapter.get();
    }
    return nullptr;
}

namespace {

// Leaves the target untouched when the key is missing, so a source with only "min" changes Min and
// keeps the Max that was there.
template <typename T>
void Read(const Dictionary &source, std::string_view key, T &target) {
    if (const Value *found = source.Find(key))
        target = Convert<T>(*found);
}

void ReadRange(const Dictionary &source, ThresholdData &threshold) {
    Read(source, "min", threshold.Min);
    Read(source, "max", threshold.Max);
}

}

// The type of the threshold selects the overload. Each reads the common range first and then the
// values of its own kind.
void ReadThreshold(const Dictionary &source, CascadeThresholdData &threshold) {
    ReadRange(source, threshold);
    Read(source, "cascades", threshold.Cascades);
}
void ReadThreshold(const Dictionary &source, ColorWeightThresholdData &threshold) {
    ReadRange(source, threshold);
    Read(source, "firstWeightScale", threshold.FirstWeightScale);
    Read(source, "secondWeightScale", threshold.SecondWeightScale);
}
void ReadThreshold(const Dictionary &source, HinderThresholdData &threshold) {
    ReadRange(source, threshold);
    Read(source, "probability", threshold.Probability);
}
// This kind takes nothing but its range from the source.
void ReadThreshold(const Dictionary &source, BlockInjectionThresholdData &threshold) { ReadRange(source, threshold); }

void LevelTuningAdapterDefinition::Describe(TypeDescription<LevelTuningAdapterDefinition> type) {
    type.Base<DataAsset>().Abstract();
}

void LevelTuningManager::LevelTuningManagerData::Describe(TypeDescription<LevelTuningManagerData> type) {
    type.Fields<&LevelTuningManagerData::adapterDefinitions>();
}

// The marked data class is the same one that the constructor takes, and the installer below
// provides an object of it.
void LevelTuningManager::Describe(TypeDescription<LevelTuningManager> type) {
    type.Interface<ILevelTuningManager>().Constructor<const LevelTuningManagerData &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<LevelTuningManagerData>());
}
DESCRIBED_TYPE(LevelTuningManager, "MatchGame.LevelTuningManager")

// The manager is always built at the start, so that its adapters are there before the first level.
class LevelTuningManagerInstaller final
    : public Norvex::AbstractServiceInstaller<ILevelTuningManager, LevelTuningManager> {
public:
    static void Describe(TypeDescription<LevelTuningManagerInstaller> type) {
        type.Base<AbstractServiceInstaller>().Fields<&LevelTuningManagerInstaller::levelTuningManagerData>();
    }

private:
    void BindDependencies() override { Services().Bind<LevelTuningManager>().NonLazy(); }
    void SetConfigurationObject() override {
        // Hands over a copy, so the service's configuration doesn't depend on how long the
        // installer lives.
        Services().SetServiceConfigurationObject<ILevelTuningManager>(
            std::make_shared<LevelTuningManager::LevelTuningManagerData>(levelTuningManagerData));
    }

    LevelTuningManager::LevelTuningManagerData levelTuningManagerData;
};
DESCRIBED_TYPE(LevelTuningManagerInstaller, "MatchGame.LevelTuningManagerInstaller")

}
