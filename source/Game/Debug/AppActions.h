#pragma once

#include <string>
#include <vector>

// What the debug menu and the debug canvas do alike to the program and its device.
namespace Tarrowby {

// The game reacts as to a pause or its end, and goes on.
void PretendPause(bool isPaused);
// Logs out of the social network, or else in with the usual permissions.
void ToggleSocialLogin();
// The device gets another identifier, and its guest is forgotten.
void RenewDeviceIdentifier();

// Those that there are texts for.
std::vector<std::string> LocaleTexts();
std::string CurrentLocaleText();
void ChangeLocale(const std::string &locale);

}
