/*
 * Reads the social network's dictionaries into records of users, pictures and friends.
 * FacebookFriends takes the total from the summary and then builds its list, its ids and its
 * lookup by id from the same users. FacebookProfile requests the fields that FacebookUser
 * describes, so a new value needs an entry both in FromObject and in Describe.
 */
#include "Engine/Social/FacebookRecords.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/FromObjectUtils.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

namespace Norvex {

void FacebookPictureData::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("width", width)
        .Read("height", height)
        .Read("is_silhouette", isSilhouette)
        .Read("url", url, As::ConvertedText);
}

void FacebookPicture::FromObject(const Value &value) {
    // The picture's values are nested in a "data" entry. Without it, a new record keeps returning
    // null for both Data() and Sprite().
    if (const Value *found = ConfigReader(value).Find("data")) {
        data.emplace().FromObject(*found);
        // Only creates the future; this method doesn't load the image.
        sprite = std::make_shared<Future<Ref<Hostside::Sprite>>>();
    }
}

void FacebookUser::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("id", id, As::ConvertedText)
        .Read("name", fullName, As::ConvertedText)
        .Read("first_name", firstName, As::ConvertedText)
        .Read("email", email, As::ConvertedText)
        .Read("picture", picture);
}

FacebookUserPtr FacebookFriends::operator[](std::string_view id) const {
    const auto found = data.find(id);
    // An unknown id gives null instead of an error.
    return found == data.end() ? nullptr : found->second;
}

void FacebookFriends::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    ParseSummary(value.AsDictionary());
    ParseFriends(value.AsDictionary());
}

void FacebookFriends::ParseSummary(const Dictionary &answer) {
    // A missing total is only a warning: the number keeps its value, 0 in a new record, and the
    // friends are still read.
    if (const Value *total = ConfigReader(answer).Section(SUMMARY).Find(TOTAL_FRIENDS))
        totalNumberOfFriends = Convert<int32_t>(*total);
    else if (ILogProvider *log = Services::GetLogger<FacebookFriends>().Warn())
        log->Log("ParseSummary invalid data (most likely 'summary' not present due to missing 'user_friends' "
                 "permission): " +
                 Json::Stringify(answer));
}

void FacebookFriends::ParseFriends(const Dictionary &answer) {
    const Value *list = answer.Find(FRIENDS);
    // Leaves friends unset in a new record, which FacebookProfile takes as a sign that the friends
    // are not inited.
    if (!list || !list->IsList()) {
        Services::GetLogger<FacebookFriends>().Error("ParseFriends invalid data: {0}", Json::Stringify(answer));
        return;
    }
    // Set before the loop, so an empty list makes Friends() return an empty vector and not null.
    friends.emplace();
    data.clear();
    ids.clear();
    for (FacebookUser &read : FromObjectUtils::GetList<FacebookUser>(list->AsList())) {
        // The list and the map share this one record, so no user is stored twice.
        const auto user = std::make_shared<const FacebookUser>(std::move(read));
        friends->push_back(user);
        // For the ids 7, 9, 7 the list gets three entries but ids only 7 and 9, and a lookup of 7
        // finds the first record.
        if (data.emplace(user->ID(), user).second)
            ids.push_back(user->ID());
    }
}

void FacebookPictureData::Describe(TypeDescription<FacebookPictureData> type) {
    type.Field<&FacebookPictureData::width>("width")
        .Field<&FacebookPictureData::height>("height")
        .Field<&FacebookPictureData::isSilhouette>("is_silhouette")
        .Field<&FacebookPictureData::url>("url");
}
void FacebookPicture::Describe(TypeDescription<FacebookPicture> type) { type.Field<&FacebookPicture::data>("data"); }
void FacebookUser::Describe(TypeDescription<FacebookUser> type) {
    type.Interface<IFacebookUser>()
        .Field<&FacebookUser::id>("id")
        .Field<&FacebookUser::fullName>("name")
        .Field<&FacebookUser::firstName>("first_name")
        .Field<&FacebookUser::email>("email")
        .Field<&FacebookUser::picture>("picture");
}
void FacebookFriends::Describe(TypeDescription<FacebookFriends> type) { type.Interface<IFacebookFriends>(); }
DESCRIBED_TYPE(FacebookUser, "Norvex.FacebookUser")
DESCRIBED_TYPE(FacebookFriends, "Norvex.FacebookFriends")

}
