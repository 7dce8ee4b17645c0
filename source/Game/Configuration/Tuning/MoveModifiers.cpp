/*
 * Describes single modifiers as text. GetDetails isn't virtual and the base type lacks it, so it
 * must be called on the concrete type. Doubled braces in the formats stand for one literal brace.
 */
#include "Game/Configuration/Tuning/MoveModifiers.h"

#include "Foundation/Format.h"

namespace Tarrowby {

// With winsAtCap 3 and change 0.5 the text is "WinStreakModifier: { winsAtCap: 3, change: 0.5}".
// Its label differs from the type's name.
std::string WinstreakMoveChange::GetDetails() const {
    return Format("WinStreakModifier: {{ winsAtCap: {0}, change: {1}}}", winsAtCap, change);
}

std::string AverageWinsModifier::GetDetails() const {
    return Format("AverageWinsModifier: {{ win: {0}, change: {1}}}", wins, change);
}

std::string ConsecutiveWinsModifier::GetDetails() const {
    return Format("ConsecutiveWinsModifier: {{ wins: {0}, change: {1}}}", wins, change);
}

std::string ConsecutiveLossesModifier::GetDetails() const {
    return Format("ConsecutiveLossesModifier: {{ losses: {0}, change: {1}}}", losses, change);
}

std::string LapsedModifier::GetDetails() const {
    return Format("LapsedModifier: {{ daysDuration: {0}, change: {1}}}", daysDuration, change);
}

std::string NewContentModifier::GetDetails() const {
    return Format("NewContentModifier: {{ newerThanHours: {0}, change: {1}}}", newerThanHours, change);
}

std::string NewSessionModifier::GetDetails() const {
    return Format("NewSessionModifier: {{ roundsDuration: {0}, change: {1}}}", roundsDuration, change);
}

// Placeholders are numbered by argument, so minPrice has to stay second and change third.
std::string PurchasesModifier::GetDetails() const {
    return Format("PurchasesModifier: {{ roundsDuration: {0}, minPrice: {1}, change: {2}}}", roundsDuration, minPrice,
                  change);
}

}
