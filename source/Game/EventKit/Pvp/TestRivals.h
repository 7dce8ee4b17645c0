#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

#include <algorithm>
#include <limits>

// Rows for a DebugForm, with which testers set up the simulated rivals of a competition or a league.
namespace Tarrowby {

// A number in the Settings that testers can change. `type` is the "debugInputNumberType" of its tool in
// canvasTools.json.
template <typename Settings>
struct RivalNumber {
    std::string_view type;
    std::string_view caption;
    int32_t Settings::*value;
    double to = std::numeric_limits<int32_t>::max();
};

template <typename Settings>
void AddRivalNumber(const DebugForm &page, Settings &(*settings)(), std::string_view type,
                    const std::vector<RivalNumber<Settings>> &numbers) {
    const auto number = std::ranges::find(numbers, type, &RivalNumber<Settings>::type);
    if (number == numbers.end()) {
        page.Number(type, [] { return 0; });
        return;
    }
    const auto value = number->value;
    page.Number(
        number->caption, [settings, value] { return settings().*value; },
        [settings, value](int32_t wanted) { settings().*value = wanted; }, {.from = 0, .to = number->to});
}

template <typename Settings>
void AddRivalSwitch(const DebugForm &page, std::string_view caption, Settings &(*settings)(), bool Settings::*flag,
                    const std::function<void()> &turnedOn = {}) {
    page.Switch(
        caption, [settings, flag] { return settings().*flag; },
        [settings, flag, turnedOn](bool is) {
            if (is && turnedOn)
                turnedOn();
            settings().*flag = is;
        },
        // Reads the flag every second, since other tools can turn it off.
        {.reads = ReadAgain::EverySecond, .then = AfterEdit::Refresh});
}

}
