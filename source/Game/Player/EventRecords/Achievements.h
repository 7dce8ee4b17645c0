/*
 * Declares the link between the stored achievements and the objects that models hold on to. The
 * two signals enclose each rebuild of the list, which is incomplete between them.
 */
#pragma once

#include "Game/Achievements/IAchievementState.h"
#include "Game/Player/StateComponent.h"

#include "Foundation/Types.h"

namespace Tarrowby {

// What is stored of the player's achievements: one dictionary for each model, under its id.
class Achievements final : public StateComponent, public IAchievementState {
public:
    // These strings are keys in the saved state, so changing one would hide what is already
    // stored.
    static constexpr std::string_view ACHIEVEMENTS = "achievements";
    static constexpr std::string_view ID = "id";
    static constexpr std::string_view NAME = "name";

    Achievements();

    Signal<IAchievementState> &OnBeginLoad() override { return onBeginLoad; }
    Signal<IAchievementState> &OnFinishLoad() override { return onFinishLoad; }

    // Iterators into this list don't outlast CreateNew, Remove or a reload.
    const std::vector<Item> &Items() const override { return items; }
    Item CreateNew(const IAchievementModel *model) override;
    Item Get(std::string_view id) const override;
    void Remove(const IAchievementModel &model) override;
    // Drops the stored record alone; Remove also takes the item out of the list.
    bool RemoveId(std::string_view id) override { return dict.Remove(id); }

    void UpdateStateDictionary(const Dictionary &state) override;

    static void Describe(TypeDescription<Achievements> type);

private:
    void Recover();

    Signal<IAchievementState> onBeginLoad;
    Signal<IAchievementState> onFinishLoad;
    std::vector<Item> items;
};

}
