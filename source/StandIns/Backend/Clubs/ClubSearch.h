#pragma once

#include "Foundation/Value.h"

#include <vector>

// Filters and sorts clubs in their short form, which has the type, id and attributes, but no members.
namespace StandIns::ClubSearch {

Dictionary ShortFormOf(const Dictionary &club, std::string_view type);
// A name is found by any part of it, in any case, and "*" finds all. Private clubs are never found.
bool Matches(const Dictionary &shortForm, const Dictionary &filter);
// Clubs that the order does not tell apart keep their places.
void Sort(std::vector<Dictionary> &shortForms, const Dictionary &order);

}
