#pragma once

#include "Engine/Services/IFacebookService.h"
#include "StandIns/Backend/Accounts/People.h"

namespace StandIns {

// What the social network's graph answers to the person who is logged in. A failure has an "error" with a "message".
// The answer to a batch is a list, every other one a dictionary.
Value AnswerGraphRequest(const People::Person &me, std::string_view query, Norvex::HTTPMethod method);

}
