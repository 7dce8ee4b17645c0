/*
 * Looks up one secret per kind: the newest living object wins, and without one the environment
 * variable is read anew at each call. Each kind has its own atomic pointer, so the kinds don't
 * mix.
 */
#include "Hostside/Web/SharedSecret.h"

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"
#include "Hostside/Frames/Console.h"

#include <atomic>
#include <cstdlib>

namespace Hostside {

template <typename Kind>
static constinit std::atomic<const HandedSecret<Kind> *> currentSecret = nullptr;

template <typename Kind>
std::string HandedSecret<Kind>::Current() {
    const HandedSecret *scope = currentSecret<Kind>;
    return scope ? scope->secret : OfEnvironment();
}

template <typename Kind>
std::string HandedSecret<Kind>::OfEnvironment() {
    const char *setting = std::getenv(Kind::Variable);
    try {
        // Decoding checks the text, and encoding it again gives one spelling for the same bytes.
        return ToBase64(FromBase64(setting ? setting : ""));
    } catch (const FormatError &) {
        Console::Error(std::string(Kind::Variable) + " is not in Base64");
        return "";
    }
}

template <typename Kind>
HandedSecret<Kind>::HandedSecret(std::string secret)
    : secret(std::move(secret)), previous(currentSecret<Kind>.exchange(this)) {}

template <typename Kind>
HandedSecret<Kind>::~HandedSecret() {
    currentSecret<Kind> = previous;
}

template class HandedSecret<SharedSecret>;
template class HandedSecret<AdministrationKey>;

}
