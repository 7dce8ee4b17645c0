/*
 * Provides the fallback behaviour of the board's services and the pointer to the services in use.
 * The pointer is atomic, as clones may read it from other threads while Bind replaces it.
 */
#include "MatchGame/Simulator/BoardServices.h"

#include <atomic>
#include <iostream>

namespace MatchGame {

namespace {

const BoardServices plainServices;
std::atomic<const BoardServices *> currentServices = &plainServices;

void Write(std::string_view level, std::string_view category, std::string_view context, const std::string &message) {
    // The line is joined first and written at once, which makes it less likely that messages from
    // several threads mix.
    std::cerr << std::string(level) + " " + std::string(category) + "." + std::string(context) + ": " + message + "\n";
}

}

const std::shared_ptr<const BoardConfiguration> &BoardServices::Configuration() const {
    // Static because a reference is returned; it is created once, at the first call.
    static const std::shared_ptr<const BoardConfiguration> unconfigured = std::make_shared<BoardConfiguration>();
    return unconfigured;
}

void BoardServices::LogError(std::string_view category, std::string_view context, const std::string &message) const {
    Write("Error", category, context, message);
}
void BoardServices::LogWarning(std::string_view category, std::string_view context, const std::string &message) const {
    Write("Warning", category, context, message);
}

const BoardServices &BoardServices::Current() { return *currentServices; }
// Null is replaced here, so Current can dereference the pointer without a check.
void BoardServices::Bind(const BoardServices *services) { currentServices = services ? services : &plainServices; }

}
