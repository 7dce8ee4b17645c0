/*
 * Reads the bodies of club requests within limits of size and depth, and builds the documents that
 * answer them. AttributesOf takes the inner part of a body that BodyOf has checked, AnswerOf wraps
 * data together with a link to itself, and Page cuts a section out of a longer list.
 */
#include "StandIns/Backend/Clubs/ClubDocuments.h"

#include "StandIns/Backend/Clubs/ClubRefusal.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace StandIns::ClubDocuments {

// `levels` is how many levels may still follow below this one. With 1, [5] passes but [[5]]
// doesn't, since the 5 is reached at -1. The search goes no deeper from there.
static bool IsDeeperThan(const Value &tree, int levels) {
    if (levels < 0)
        return true;
    if (tree.IsList())
        return std::ranges::any_of(tree.AsList().Items(),
                                   [&](const Value &item) { return IsDeeperThan(item, levels - 1); });
    if (tree.IsDictionary())
        for (const auto &[key, value] : tree.AsDictionary())
            if (IsDeeperThan(value, levels - 1))
                return true;
    return false;
}

Value BodyOf(const Request &request) {
    constexpr size_t mostBytes = 16 * 1024;
    constexpr int mostLevels = 16;
    // The size is checked before parsing, so that a long body costs no work. The depth can only be
    // checked on the parsed tree.
    RefuseIf(request.body.size() > mostBytes, ClubRules::BadRequest, "The body is too long");
    const Value body = Json::Parse(request.body);
    RefuseIf(IsDeeperThan(body, mostLevels), ClubRules::BadRequest, "The body is too deep");
    return body;
}

Dictionary AttributesOf(const Request &request) {
    // A missing "data" or "attributes" gives an empty dictionary, so callers deal only with
    // missing fields.
    return OrEmpty(OrEmpty(OrEmpty(BodyOf(request))["data"])["attributes"]);
}

Dictionary OrEmpty(const Value &dictionary) { return dictionary.IsNull() ? Dictionary() : dictionary.AsDictionary(); }

std::string LinkTo(const Frame &frame, std::string_view path) {
    return Format("{0}/clubs/v1/{1}", frame.Address(), path);
}

Answer AnswerOf(const Frame &frame, std::string_view path, const Value &data, int status) {
    return Answer::OfJson(Dictionary{{"links", Dictionary{{"self", LinkTo(frame, path)}}}, {"data", data}}, status);
}

Page::Page(const Value &givenOffset, const Value &givenLimit)
    : offset(givenOffset.IsNull() ? 0 : Convert<uint32_t>(givenOffset)),
      limit(givenLimit.IsNull() ? 10 : std::clamp<uint32_t>(Convert<uint32_t>(givenLimit), 1, 100)) {}

List Page::Of(const std::vector<Dictionary> &all) const {
    const List page;
    // With offset 20, limit 10 and 25 entries, the page holds those at 20 to 24. An offset past
    // the end gives an empty page.
    for (size_t i = offset; i < std::min(all.size(), offset + limit); ++i)
        page.Add(all[i]);
    return page;
}

}
