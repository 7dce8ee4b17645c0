#pragma once

#include "Engine/Services/IFacebookService.h"
#include "StandIns/Backend/Accounts/People.h"

namespace StandIns {

// Returns what the social network's graph answers to the person who is logged in: a list for a batch of requests, a
// dictionary for a single one. A failure is a dictionary with an "error" that has a "message".
Value AnswerGraphRequest(const People::Person &me, std::string_view query, Norvex::HTTPMethod method);

}
