#pragma once

#include <string>
#include <vector>

// What the debug menu and the debug canvas both can do to the program and its device.
namespace Tarrowby {

// Makes the game react as if the app were paused or resumed. The app itself runs on.
void PretendPause(bool isPaused);
void ToggleSocialLogin();
// Gives the device another identifier. From the next start on, it logs in as a new guest.
void RenewDeviceIdentifier();

// The languages that there are texts for.
std::vector<std::string> LocaleTexts();
std::string CurrentLocaleText();
void ChangeLocale(const std::string &locale);

}
