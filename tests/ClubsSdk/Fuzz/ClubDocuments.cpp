/*
 * Feeds arbitrary bytes to the parsers of club answers, to find crashes and unexpected exceptions.
 * The raw text goes to ClubException first; if it is JSON, the same tree is then read as each
 * document type, passed through a builder where one is given, and written back to JSON.
 */
#include "ClubsSdk/Documents/ClubDocuments.h"
#include "ClubsSdk/ClubException.h"
#include "ClubsSdk/Documents/Gifts.h"
#include "ClubsSdk/Documents/Messages.h"

#include "Foundation/Bytes.h"
#include "Foundation/Json.h"

using namespace Kelvane::ClubsSdk;

template <typename Document, typename Use = std::identity>
static void ReadAs(const Value &tree, Use use = {}) {
    // A FormatError is a proper answer to bad input. Another exception leaves the fuzz target and
    // ends the run.
    try {
        Document document;
        Kelvane::CommonSdk::PopulateFromTree(tree, document);
        Kelvane::CommonSdk::ToJson(use(document));
    } catch (const FormatError &) {
    }
}

// Gives any text to the readers of the club service's answers. ClubException must accept every text; the others may
// throw a FormatError.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    const std::string_view text = ByteView(data, size).Text();
    // Stands outside the try blocks, so even a FormatError ends the run here.
    ClubException::CreateFromJson(text).ToString();
    Value tree;
    try {
        tree = Json::Parse(text);
    } catch (const FormatError &) {
        return 0;
    }
    ReadAs<CreateClubResponse>(tree, [](const auto &document) { return ClubBuilder::CreateClub(document.Data); });
    ReadAs<GetUserResponse>(tree, &ClubBuilder::CreateUser);
    ReadAs<FetchClubsResponse>(tree, &ClubBuilder::CreateSearchResult);
    ReadAs<FetchClubGiftRequestsResponse>(tree);
    ReadAs<GetUsersDataBlobResponse>(tree);
    ReadAs<std::vector<ChatMessage>>(tree);
    return 0;
}
