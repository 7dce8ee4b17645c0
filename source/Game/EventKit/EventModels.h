#pragma once

#include "CommonSdk/Data/SettingSlip.h"
#include "Foundation/Describe.h"

#include <map>
#include <memory>
#include <set>

namespace Tarrowby {

class EventSettings;

// What plays one event out: its model with all bases, and the components that the model's file names.
class EventModel {
public:
    using SettingSlip = Kelvane::CommonSdk::SettingSlip;

    // Takes the marks of the class and of its bases.
    void Add(const Type &type);

    // The model itself has a mark. Until then nobody knows all of its settings.
    bool isDeclared = false;
    // Else it plays out a quest, a competition or the like.
    bool isForUserEvents = false;
    // Those that it counts by itself.
    std::set<std::string, std::less<>> scores;
    // A component may be told in its file which setting is its own.
    std::set<std::string, std::less<>> namedByFile;

    // Each with its path: "tasks: expected a list, found a number". Those without a name in any mark are unknown:
    // 'There is no setting "maxWin"; did you mean "maxWins"?'
    std::vector<SettingSlip> FindSlips(const Dictionary &settings) const;

private:
    static std::vector<SettingSlip> FindSlips(const Dictionary &settings,
                                              const std::vector<const EventSettings *> &marks,
                                              const std::set<std::string, std::less<>> &alsoKnown);
    static void AddSlipsInside(const Value &value, const std::vector<const EventSettings *> &marks,
                               const std::vector<std::string> &path, std::vector<SettingSlip> &slips);
    // Wherever they stand: an amount that is no number would take the whole event away.
    static void AddSlipsOfRewards(const Value &tree, std::vector<std::string> &path, std::vector<SettingSlip> &slips);
    // Records that can't do without something.
    void AddWhatIsMissing(const Dictionary &settings, std::vector<SettingSlip> &slips) const;

    std::vector<const EventSettings *> marks;
};

// The models of the content's lists, as the calendar names them: by their assets or their classes.
class EventModels {
public:
    // Reads them from the content folder. Then any thread may ask.
    EventModels();

    // None where no list has it.
    const EventModel *Find(std::string_view name) const;
    const std::set<std::string, std::less<>> &Names() const { return names; }
    // None for a model that isn't there.
    std::vector<Kelvane::CommonSdk::SettingSlip> FindSlips(std::string_view model, const Dictionary &settings) const;

private:
    void Add(const std::string &asset, bool isForUserEvents);

    std::set<std::string, std::less<>> names;
    std::map<std::string, std::shared_ptr<const EventModel>, std::less<>> models;
};

}
