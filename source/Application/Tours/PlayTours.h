#pragma once

#include "Application/Options.h"

#include <string>

// Weak, as the program of who only plays has no tours: there these are null.
namespace Tarrowby {

// Those of the options, one after the other; false if one has failed.
[[gnu::weak]] bool PlayTours(Options options);

// The steps that they can take.
[[gnu::weak]] std::string ListTourSteps();

}
