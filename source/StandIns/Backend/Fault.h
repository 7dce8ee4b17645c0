#pragma once

#include "Foundation/Time.h"
#include "StandIns/Backend/Http/Exchange.h"

namespace StandIns {

// What goes wrong with a request, as a test or a tour asks for it.
struct Fault {
    enum class Kind { Scripted, Silent, Slow, CutOff, Lost };

    // With these faults, down to Silent(), the request doesn't reach its service.
    static Fault Scripted(Answer answer) { return {.kind = Kind::Scripted, .answer = std::move(answer)}; }
    static Fault Status(int status) { return Scripted(Answer::OfStatus(status)); }
    // A 200 that claims to be JSON, but isn't.
    static Fault Malformed() { return Scripted(Answer::OfBytes("{\"s\":tr", "application/json")); }
    // No answer ever comes.
    static Fault Silent() { return {.kind = Kind::Silent}; }

    // With Slow(), CutOff() and Lost(), the request is carried out at once. Its answer comes late, ends within its
    // body, or doesn't come at all: the connection is closed.
    static Fault Slow(TimeSpan delay) { return {.kind = Kind::Slow, .delay = delay}; }
    static Fault CutOff() { return {.kind = Kind::CutOff}; }
    static Fault Lost() { return {.kind = Kind::Lost}; }

    Kind kind;
    Answer answer;
    TimeSpan delay;
};

}
