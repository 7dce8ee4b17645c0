#pragma once

#include "CommonSdk/Data/SettingSlip.h"
#include "Foundation/Describe.h"

#include <map>
#include <memory>
#include <set>

namespace Tarrowby {

class EventSettings;

// Knows which settings an event can have: those that its model and its components read.
class EventModel {
public:
    using SettingSlip = Kelvane::CommonSdk::SettingSlip;

    // Adds the settings and scores that the class and its bases declare by the marks EventSettings and EventScores.
    void Add(const Type &type);

    // Whether the model's own class is marked with EventSettings. If not, unknown settings aren't reported.
    bool isDeclared = false;
    // False for the model of a quest, a competition or the like.
    bool isForUserEvents = false;
    // The names of the scores that the model itself counts. Coordinators count the others.
    std::set<std::string, std::less<>> scores;
    // Names of settings that the model's file makes up: its line "showCountConfigOverride": "endShowCount" allows a
    // setting "endShowCount".
    std::set<std::string, std::less<>> namedByFile;

    // Each slip has its path: "tasks: expected a list, found a number". A setting that no class reads is a slip, too:
    // 'There is no setting "maxWin"; did you mean "maxWins"?'
    std::vector<SettingSlip> FindSlips(const Dictionary &settings) const;

private:
    static std::vector<SettingSlip> FindSlips(const Dictionary &settings,
                                              const std::vector<const EventSettings *> &marks,
                                              const std::set<std::string, std::less<>> &alsoKnown);
    static void AddSlipsInside(const Value &value, const std::vector<const EventSettings *> &marks,
                               const std::vector<std::string> &path, std::vector<SettingSlip> &slips);
    // Checks rewards anywhere in the tree: an amount that is no number would keep the whole event from being read.
    static void AddSlipsOfRewards(const Value &tree, std::vector<std::string> &path, std::vector<SettingSlip> &slips);
    // Adds a slip for each record that lacks a required setting.
    void AddWhatIsMissing(const Dictionary &settings, std::vector<SettingSlip> &slips) const;

    std::vector<const EventSettings *> marks;
};

// All event models in the content, by the names that the calendar uses: those of their assets or their classes.
class EventModels {
public:
    // Reads the models from the content folder. Afterwards, any thread may use the object.
    EventModels();

    // Null for an unknown name.
    const EventModel *Find(std::string_view name) const;
    const std::set<std::string, std::less<>> &Names() const { return names; }
    // Empty for an unknown model.
    std::vector<Kelvane::CommonSdk::SettingSlip> FindSlips(std::string_view model, const Dictionary &settings) const;

private:
    void Add(const std::string &asset, bool isForUserEvents);

    std::set<std::string, std::less<>> names;
    std::map<std::string, std::shared_ptr<const EventModel>, std::less<>> models;
};

}
