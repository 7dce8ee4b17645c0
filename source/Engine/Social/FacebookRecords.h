/*
 * Keeps the social network's answers about users, their pictures and their friends behind
 * read-only getters. Optional members tell a part that was never delivered from one that is empty,
 * and the getters report the former as null. FromObject fills a record, which is then meant to be
 * read through its interface.
 */
#pragma once

#include "Engine/Social/IFacebookProfileService.h"

#include <map>
#include <optional>

// The social network's answers as records. They ignore values that are no dictionaries.
namespace Norvex {

class FacebookPictureData final : public IFacebookPictureData {
public:
    int32_t Width() const override { return width; }
    int32_t Height() const override { return height; }
    bool IsSilhouette() const override { return isSilhouette; }
    const std::string &URL() const override { return url; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FacebookPictureData> type);

private:
    int16_t width = 0;
    int16_t height = 0;
    bool isSilhouette = false;
    std::string url;
};

class FacebookPicture final : public IFacebookPicture {
public:
    // Points into this record, so it must not be used after the record is gone.
    const IFacebookPictureData *Data() const override { return data ? &*data : nullptr; }
    // Shared ownership lets the future outlive the record.
    std::shared_ptr<Future<Ref<Hostside::Sprite>>> Sprite() const override { return sprite; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FacebookPicture> type);

private:
    std::optional<FacebookPictureData> data;
    std::shared_ptr<Future<Ref<Hostside::Sprite>>> sprite;
};

// A user of the social network. The network is asked for the fields that this class and its subclass describe.
class FacebookUser : public IFacebookUser {
public:
    const std::string &ID() const override { return id; }
    const std::string &FullName() const override { return fullName; }
    const std::string &FirstName() const override { return firstName; }
    const std::string &Email() const override { return email; }
    const IFacebookPicture *Picture() const override { return picture ? &*picture : nullptr; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FacebookUser> type);

protected:
    std::string id;
    std::string fullName;
    std::string firstName;
    std::string email;
    std::optional<FacebookPicture> picture;
};

class FacebookFriends : public IFacebookFriends {
public:
    // Keys in the answer to the friends request. The total is nested in the summary, while the
    // list is at the top level.
    static constexpr std::string_view FRIENDS = "data", SUMMARY = "summary", TOTAL_FRIENDS = "total_count";

    const std::vector<FacebookUserPtr> *Friends() const override { return friends ? &*friends : nullptr; }
    const std::vector<std::string> &IDs() const override { return ids; }
    // Returns null for an id that is not among the friends.
    FacebookUserPtr operator[](std::string_view id) const override;
    int64_t TotalNumberOfFriends() const override { return totalNumberOfFriends; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FacebookFriends> type);

private:
    void ParseSummary(const Dictionary &answer);
    void ParseFriends(const Dictionary &answer);

    std::optional<std::vector<FacebookUserPtr>> friends;
    // The keys of data in the order of their first appearance, without duplicates.
    std::vector<std::string> ids;
    // The transparent comparison lets operator[] search with a string_view without building a
    // string.
    std::map<std::string, FacebookUserPtr, std::less<>> data;
    // Comes from the summary and not from counting, so it can differ from the size of friends.
    int64_t totalNumberOfFriends = 0;
};

}
