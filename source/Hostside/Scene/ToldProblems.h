#pragma once

#include <set>
#include <string>

namespace Hostside {

// What somebody who looked through the files has told of them already. Whoever loads one of them then leaves it out.
std::set<std::string> &ToldProblems();

}

using namespace Hostside;
