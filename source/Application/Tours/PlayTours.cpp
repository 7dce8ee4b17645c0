#include "Application/Tours/PlayTours.h"

#include "Application/Tours/Tour.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>

namespace Tarrowby {

static bool PlayTour(const Options &options, const std::string &name) {
    // Other scripts have none, so that their dollars are prices.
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

// In one process, which reads the program and the content only once.
bool PlayTours(Options options) {
    if (options.isWatched)
        RequireDisplay();
    // Else the first sound or picture makes them the wish to close a window, which nobody here hears.
    for (const int end : {SIGINT, SIGTERM})
        std::signal(end, [](int number) { std::_Exit(128 + number); });
    const std::filesystem::path pictures = options.screenshots;
    bool isFine = true;
    for (const std::string &name : options.tours) {
        if (options.tours.size() > 1 && !pictures.empty())
            options.screenshots = pictures / name;
        // Whoever reads of a crash needs to know which it was.
        if (options.tours.size() > 1)
            std::fprintf(stderr, "%s\n", name.c_str());
        isFine &= PlayTour(options, name);
        ResetProcessState();
    }
    return isFine;
}

std::string ListTourSteps() { return TourVocabulary::Listing(); }

}
