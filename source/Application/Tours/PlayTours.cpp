#include "Application/Tours/PlayTours.h"

#include "Application/Tours/Tour.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>

namespace Tarrowby {

static bool PlayTour(const Options &options, const std::string &name) {
    // Only steps/autoplay gets arguments. In other scripts, they would replace the "$1" in prices such as "$1.49".
    std::vector<std::string> arguments;
    if (name == "steps/autoplay")
        arguments = {options.level.empty() ? "1" : options.level, options.pet.empty() ? "none" : options.pet};
    try {
        Tour tour(options, TourScript::Read(name, arguments));
        const DataFolderLock lock(Folders::PersistentData());
        return tour.Play();
    } catch (const TourFailure &failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return false;
    }
}

// Plays all tours in one process, so that the program and the content are read only once.
bool PlayTours(Options options) {
    if (options.isWatched)
        RequireDisplay();
    // SDL would turn these signals into a quit event, and tours don't poll for it.
    for (const int end : {SIGINT, SIGTERM})
        std::signal(end, [](int number) { std::_Exit(128 + number); });
    const std::filesystem::path pictures = options.screenshots;
    bool isFine = true;
    for (const std::string &name : options.tours) {
        if (options.tours.size() > 1 && !pictures.empty())
            options.screenshots = pictures / name;
        // Names each tour before it begins, in case it crashes.
        if (options.tours.size() > 1)
            std::fprintf(stderr, "%s\n", name.c_str());
        isFine &= PlayTour(options, name);
        ResetProcessState();
    }
    return isFine;
}

std::string ListTourSteps() { return TourVocabulary::Listing(); }

}
