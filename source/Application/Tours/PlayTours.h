#pragma once

#include "Application/Options.h"

#include <string>

// Weak symbols, since the players' program has no tours: there these functions are null.
namespace Tarrowby {

// Plays the tours of the options, one after the other; false if one has failed.
[[gnu::weak]] bool PlayTours(Options options);

// Returns a help text that lists the steps and conditions of tours by topic.
[[gnu::weak]] std::string ListTourSteps();

}
