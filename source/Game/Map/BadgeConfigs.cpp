/*
 * Turns two configurations into lookups, from a badge's model to its column and priority and from
 * a slider's id to its timing and priority. The order of names in the lists becomes numbers, and
 * the comparers use only these: the lowest comes first for badges, the highest for sliders. Names
 * that aren't listed fall back on lowestRightPriority or defaultEntry, so a query gets an answer
 * even before anything is read. FromObject discards the earlier values, but only once its reader
 * has accepted the new ones.
 */
#include "Game/Map/BadgeConfigs.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// Whatever is no text, or an empty one, is left out.
static std::vector<std::string> BadgeNamesIn(const Value &list) {
    auto names = ConfigReader::To<std::vector<std::string>>(list, As::TextOnly);
    std::erase(names, "");
    return names;
}

BadgePlacement BadgePlacementConfig::GetBadgePlacement(std::string_view badgeModel) const {
    const BadgePlacement *placement = badgePlacements.Find(badgeModel);
    return placement ? *placement : BadgePlacement{HudArea::RIGHT, lowestRightPriority};
}

// The column plays no part here. Two badges that aren't listed compare as equal.
std::strong_ordering BadgePlacementConfig::BadgePriorityComparer(std::string_view badge1Model,
                                                                 std::string_view badge2Model) const {
    return GetBadgePlacement(badge1Model).Priority <=> GetBadgePlacement(badge2Model).Priority;
}

void BadgePlacementConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    badgePlacements.clear();
    // The left column has to be numbered first, since the right one counts on from its last
    // number. With a and b on the left and c on the right they get 1, 2 and 3, and a badge that
    // isn't listed gets 4.
    const int32_t lastLeft = NumberColumn(reader.Find("leftHud"), HudArea::LEFT, 0);
    lowestRightPriority = NumberColumn(reader.Find("rightHud"), HudArea::RIGHT, lastLeft) + 1;
}

int32_t BadgePlacementConfig::NumberColumn(const Value *names, HudArea area, int32_t start) {
    if (!names || !names->IsList())
        return 0;
    int32_t number = start;
    // A name that is listed twice keeps its later number, and its later column too.
    for (const std::string &name : BadgeNamesIn(*names))
        badgePlacements[name] = {area, ++number};
    return number;
}

BadgeSliderConfig::BadgeSliderConfigEntry BadgeSliderConfig::GetSliderConfigEntry(std::string_view sliderId) const {
    const BadgeSliderConfigEntry *entry = sliderId.empty() ? nullptr : badgeSliderConfigs.Find(sliderId);
    return entry ? *entry : defaultEntry;
}

std::vector<std::string> BadgeSliderConfig::GetSortedSliderIdList() const {
    std::vector<std::string> ids;
    for (const auto &[id, entry] : badgeSliderConfigs)
        ids.push_back(id);
    // Sliders of equal priority keep the order in which the map yields them.
    std::ranges::stable_sort(ids, [&](const std::string &one, const std::string &other) {
        return BadgeSliderPriorityComparer(one, other) < 0;
    });
    return ids;
}

std::strong_ordering BadgeSliderConfig::BadgeSliderPriorityComparer(std::string_view slider1Id,
                                                                    std::string_view slider2Id) const {
    // The arguments are swapped so that the higher priority comes first: for priorities 5 and 2
    // this compares 2 with 5, and the first slider counts as less.
    return GetSliderPriority(slider2Id) <=> GetSliderPriority(slider1Id);
}

// This key stands among the sliders in "sliderData" but holds the values they start from, so
// ReadSliders skips it.
static constexpr std::string_view defaultSliderKey = "defaultDataValues";

// Reads the timing of notices. What the section lacks keeps its value.
static void ReadSliderTiming(const ConfigReader &reader, BadgeSliderConfig::BadgeSliderConfigEntry &entry) {
    reader.ReadDefaulted("limitPerSession", entry.LimitPerSession)
        .ReadDefaulted("mapRefreshCooldown", entry.MapRefreshCooldown)
        .ReadDefaulted("ignoresExecutionLimit", entry.IgnoresExecutionLimit)
        .ReadDefaulted("pauseSeconds", entry.PauseSeconds);
}

void BadgeSliderConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    *this = {};
    // The defaults have to be read before the priorities and sliders, because EntryFor copies
    // defaultEntry into each new entry and later changes to it wouldn't reach those copies.
    const ConfigReader defaults = reader.Section("sliderData").Section(defaultSliderKey);
    // LeaveOut is read for the defaults alone; the sliders' entries get it through the copy.
    ReadSliderTiming(defaults.ReadDefaulted("leaveOut", defaultEntry.LeaveOut), defaultEntry);
    reader.ReadDefaulted("limitPerExecution", LimitPerExecution)
        .ReadDefaulted("staggerDelay", StaggerDelay)
        .ReadWith("sliderPriority", [&](const Value &ids) { ReadPriorities(ids); })
        .ReadWith("sliderData", [&](const Value &sliders) { ReadSliders(sliders); });
}

// The last notice in the list gets the same priority as those that are not listed.
void BadgeSliderConfig::ReadPriorities(const Value &ids) {
    // Three ids start from 2 and get 1, 0 and -1, the last being the default priority. Items that
    // BadgeNamesIn leaves out still count towards the size, so with one such item among four the
    // last id gets 0.
    auto priority = int32_t(ConfigReader::To<std::vector<Value>>(ids).size()) - 1;
    for (const std::string &id : BadgeNamesIn(ids))
        EntryFor(id).Priority = --priority;
}

void BadgeSliderConfig::ReadSliders(const Value &sliders) {
    const ConfigReader reader(sliders);
    for (const auto &[id, slider] : ConfigReader::To<Dictionary>(sliders)) {
        // The entry may already hold a priority from ReadPriorities, which stays as it is; timing
        // that the section lacks remains the default.
        if (id != defaultSliderKey)
            ReadSliderTiming(reader.Section(id), EntryFor(std::string(id)));
    }
}

BadgeSliderConfig::BadgeSliderConfigEntry &BadgeSliderConfig::EntryFor(const std::string &sliderId) {
    BadgeSliderConfigEntry *entry = badgeSliderConfigs.Find(sliderId);
    // The assignment yields the element in the map, so callers change the stored entry and not a
    // copy.
    return entry ? *entry : badgeSliderConfigs[sliderId] = defaultEntry;
}

void BadgePlacementConfig::Describe(TypeDescription<BadgePlacementConfig> type) {
    type.Mark(ConfigRootAttribute{"badgePlacement"});
}
DESCRIBED_TYPE(BadgePlacementConfig, "Tarrowby.BadgePlacementConfig")
DESCRIBED_TYPE(ConfigRootHandler<BadgePlacementConfig>, "Tarrowby.BadgePlacementConfigHandler")

void BadgeSliderConfig::Describe(TypeDescription<BadgeSliderConfig> type) {
    type.Mark(ConfigRootAttribute{"badgeSlider"});
}
DESCRIBED_TYPE(BadgeSliderConfig, "Tarrowby.BadgeSliderConfig")
DESCRIBED_TYPE(ConfigRootHandler<BadgeSliderConfig>, "Tarrowby.BadgeSliderConfigHandler")

}
