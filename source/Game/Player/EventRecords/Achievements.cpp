/*
 * Mirrors the stored achievements as a list of shared item objects, each of which reads its name
 * and id straight from its own record in the state. Recover rebuilds the list whenever the state
 * is replaced, and CreateNew and Remove change list and state together.
 */
#include "Game/Player/EventRecords/Achievements.h"

#include "Game/Achievements/IAchievementModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

namespace {

class AchievementStateData final : public IAchievementStateData {
public:
    AchievementStateData(const Dictionary &achievements, std::string_view key) : key(key) { Bind(achievements); }

    STORED_GETTER(Name, Achievements::NAME, std::string, "", LeaveMissing, override);
    STORED_GETTER(Id, Achievements::ID, std::string, "", LeaveMissing, override);

    void Bind(const Dictionary &achievements) {
        // Creates the record if the dictionary has none under this key.
        record = Norvex::UntypedDictionaryHelper::GetSubDictionary(achievements, key, true);
    }

    // Recover matches objects to records by this key, which stays the same even when the record is
    // empty and Id() gives "".
    const std::string key;

private:
    const Dictionary &StateData() const override { return record; }

    Dictionary record = nullptr;
};

AchievementStateData &RecordOf(const IAchievementState::Item &item) {
    // The unchecked cast holds because Recover and CreateNew put nothing but AchievementStateData
    // into `items`.
    return static_cast<AchievementStateData &>(*item);
}

}

Achievements::Achievements() : StateComponent(std::string(ACHIEVEMENTS)) { Recover(); }

void Achievements::UpdateStateDictionary(const Dictionary &state) {
    // Must come first, or Recover would read the former state again.
    Bind(state);
    Recover();
}

// Reads the items from the state again. Items that are still stored keep their objects, because models refer to them.
void Achievements::Recover() {
    Raise(onBeginLoad);
    const std::vector<Item> former = std::exchange(items, {});
    for (const auto &[key, record] : dict) {
        const auto kept = std::ranges::find(former, key, [](const Item &item) { return RecordOf(item).key; });
        items.push_back(kept == former.end() ? std::make_shared<AchievementStateData>(dict, key) : *kept);
    }
    // Kept objects must be pointed at the new dictionary too. If A and B were listed and the state
    // now has B and C, B keeps its object, C gets a new one, and A is bound to an empty dictionary
    // outside the state, so that its name and id read as "".
    for (const Item &item : former)
        RecordOf(item).Bind(dict.Has(RecordOf(item).key) ? dict : Dictionary());
    Raise(onFinishLoad);
}

Achievements::Item Achievements::CreateNew(const IAchievementModel *model) {
    if (!model)
        return nullptr;
    // A record that is already stored stays as it is, including its name.
    if (!dict.Has(model->Id()))
        dict.Set(model->Id(), Dictionary{{NAME, model->DisplayName()}, {ID, model->Id()}});
    return items.emplace_back(std::make_shared<AchievementStateData>(dict, model->Id()));
}

Achievements::Item Achievements::Get(std::string_view id) const {
    const auto found = std::ranges::find(items, id, &IAchievementStateData::Id);
    return found == items.end() ? nullptr : *found;
}

void Achievements::Remove(const IAchievementModel &model) {
    if (const Item item = Get(model.Id())) {
        std::erase(items, item);
        RemoveId(model.Id());
    }
}

void Achievements::Describe(TypeDescription<Achievements> type) { type.Interface<IAchievementState>(); }
DESCRIBED_TYPE(Achievements, "Tarrowby.Achievements")

}
