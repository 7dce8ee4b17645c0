/*
 * Builds the lists of settings that marks declare and EventModel compares with an event. Add
 * translates a C++ type into a description for messages and a function that tests a value. The
 * functions at the end return ready-made lists for settings that several marks need; each call
 * creates a new object, which the caller can extend or nest in another setting.
 */
#include "Game/EventKit/EventSettings.h"

#include "Foundation/Conversion.h"
#include "Foundation/Text.h"

namespace Tarrowby {

template <typename T>
static bool Converts(const Value &value) {
    // The conversion ignores commas, so it would read "2,5" as 25.
    const bool isAmbiguous = std::floating_point<T> && value.IsText() && Contains(value.AsText(), ",");
    // Null fits every type. The rule about commas concerns only float and double.
    return value.IsNull() || (!isAmbiguous && TryConvert<T>(value).has_value());
}

void EventSettings::Add(std::string_view key, const std::type_info &type) {
    struct Kind {
        const std::type_info &type;
        std::string_view name;
        bool (*fits)(const Value &value);
    };
    static const Kind kinds[] = {
        {typeid(bool), "true or false", &Converts<bool>},  {typeid(int32_t), "a number", &Converts<int32_t>},
        {typeid(int64_t), "a number", &Converts<int64_t>}, {typeid(float), "a number", &Converts<float>},
        {typeid(double), "a number", &Converts<double>},   {typeid(std::string), "a text", &Converts<std::string>},
        {typeid(List), "a list", &Converts<List>},         {typeid(Dictionary), "a dictionary", &Converts<Dictionary>},
        {typeid(Value), "anything", &Converts<Value>}};
    // Types must match exactly, so a type that isn't in the table is refused even if it would
    // convert to one that is. The error comes when the mark is built, not when an event is
    // checked.
    const Kind *const kind = std::ranges::find_if(kinds, [&](const Kind &each) { return each.type == type; });
    if (kind == std::end(kinds))
        throw ArgumentError("No setting of an event is a " + Type::Of(type).FullName());
    // Must append exactly one entry at the end: the overload of Has with inner settings attaches
    // them to settings.back() right after this call.
    settings.push_back({std::string(key), kind->name, kind->fits, nullptr});
}

EventSettings StandardizedSettings() {
    return EventSettings()
        .Has<int32_t>("levelsToTerminate")
        .Has<int64_t>("timeToTerminateMax", "timeToTerminateInPlay")
        .Has<bool>("autoPopOnActivate", "autoPopOnDeactivate");
}

// Names both spellings of a reward, "key" with "quantity" and "type" with "amount", so neither is
// reported as unknown.
EventSettings RewardSettings() {
    return EventSettings()
        .Has<std::string>("key", "type")
        .Has<int32_t>("quantity", "amount", "weight")
        .Has<bool>("repeatable")
        .Has<Dictionary>("data");
}

EventSettings PayoutTableSettings() {
    return EventSettings()
        .Has<std::string>("Key")
        .Has<List>("Assets")
        .Has<List>("payouts", RewardSettings())
        .Has<Dictionary>("defaultPayout", RewardSettings());
}

// "*" has to stay last. It claims every key that is still free, so further up it would also test
// the two percentages as int32_t.
EventSettings ProgressCoordinatorSettings() {
    return EventSettings()
        .Has<Dictionary>("multiplierWinStreakConfig", EventSettings().Has<int32_t>("*"))
        .Has<float>("scaleIncreasePercentPerPoint", "maxScaleIncreasePercent")
        // All other settings are numbers, such as { "1": 30 }: 30 points for a win at the first attempt.
        .Has<int32_t>("*");
}

}
