#pragma once

#include "GameServices/clan/ClanError.h"
#include "GameServices/data/Data.h"

namespace gs::clan {

enum class JoinPermission : int32_t { Public, Protected, Private };
// From the highest rank to the lowest.
enum class Rank : int32_t { Leader, Master, Admin, Member, Recruit };
enum class Visibility : int32_t { Private, Public };
enum class Region : int32_t { NotAssigned, NorthAmerica, SouthAmerica, Europe, Africa, Asia, Oceania };

// A copy of one clan, which the backend keeps up to date. Operations don't change the copy, but check it first: what
// the user may not do is not sent.
class Clan {
public:
    using Success = async::Success;
    using Failure = async::Failure;
    using Id = std::string_view;

    virtual ~Clan() = default;
    Signal<Clan> OnChange;

    virtual const std::string &id() const = 0;
    // Whether the user is a member.
    virtual bool connected() const = 0;
    // The functions from here on throw an error if the copy of the clan lacks the value. Times are in epoch
    // milliseconds.
    std::string createdBy() const { return Read<std::string>("createdBy"); }
    int64_t createdAt() const { return Read<int64_t>("createdAt"); }
    std::string updatedBy() const { return Read<std::string>("updatedBy"); }
    int64_t updatedAt() const { return Read<int64_t>("updatedAt"); }
    std::string displayName() const { return Read<std::string>("name"); }
    std::string displayImage() const { return Read<std::string>("image"); }
    std::string motto() const { return Read<std::string>("motto"); }
    std::string description() const { return Read<std::string>("description"); }
    Visibility visibility() const { return Visibility(Read<int32_t>("visibility")); }
    JoinPermission joinPermission() const { return JoinPermission(Read<int32_t>("joinPermission")); }
    std::string language() const { return Read<std::string>("language"); }
    std::string country() const { return Read<std::string>("country"); }
    Region region() const { return Region(Read<int32_t>("region")); }
    // The functions from here on return copies. The first three have an entry for each user id. Pending users were
    // invited, or have asked to join.
    Dictionary players() const { return CopyOf("players"); }
    Dictionary pending() const { return CopyOf("pending"); }
    Dictionary banned() const { return CopyOf("banned"); }
    Dictionary data() const { return CopyOf("data"); }

    virtual void join(const Dictionary &data, Success success, Failure failure) = 0;
    virtual void leave(Success success, Failure failure) = 0;
    virtual void accept(Id id, const Dictionary &data, Success success, Failure failure) = 0;
    virtual void invite(Id id, const Dictionary &data, Success success, Failure failure) = 0;
    virtual void uninvite(Id id, Success success, Failure failure) = 0;
    virtual void decline(Id id, Success success, Failure failure) = 0;
    virtual void promote(Id id, Rank rank, Success success, Failure failure) = 0;
    virtual void demote(Id id, Rank rank, Success success, Failure failure) = 0;
    virtual void kick(Id id, Success success, Failure failure) = 0;
    virtual void ban(Id id, int64_t duration, const Dictionary &data, Success success, Failure failure) = 0;
    virtual void unban(Id id, Success success, Failure failure) = 0;
    // Changes a player's own data; without an id, the user's.
    virtual void update(const OptionalText &id, const Dictionary &data, Success success, Failure failure) = 0;
    // Replaces data().
    virtual void updateData(const Dictionary &data, Success success, Failure failure) = 0;
    // Changes any of the clan's fields but "data".
    virtual void change(const Dictionary &data, Success success, Failure failure) = 0;

    void changeName(std::string_view name, Success success, Failure failure) {
        change({{"name", name}}, success, failure);
    }
    void changeImage(std::string_view image, Success success, Failure failure) {
        change({{"image", image}}, success, failure);
    }
    void changeMotto(std::string_view text, Success success, Failure failure) {
        change({{"motto", text}}, success, failure);
    }
    void changeDescription(std::string_view text, Success success, Failure failure) {
        change({{"description", text}}, success, failure);
    }
    void changeVisibility(Visibility value, Success success, Failure failure) {
        change({{"visibility", int32_t(value)}}, success, failure);
    }
    void changeJoinPermission(JoinPermission value, Success success, Failure failure) {
        change({{"joinPermission", int32_t(value)}}, success, failure);
    }
    void changeLanguage(std::string_view code, Success success, Failure failure) {
        change({{"language", code}}, success, failure);
    }
    void changeCountry(std::string_view code, Success success, Failure failure) {
        change({{"country", code}}, success, failure);
    }
    void changeRegion(Region value, Success success, Failure failure) {
        change({{"region", int32_t(value)}}, success, failure);
    }

protected:
    void RaiseChange() { OnChange.Raise(); }

    // Null until the clan's data is known.
    Dictionary dataObj = nullptr;

private:
    template <typename T>
    T Read(std::string_view key) const {
        return gs::data::Data::Get<T>(dataObj, key);
    }
    Dictionary CopyOf(std::string_view key) const { return gs::data::Data::Clone(Read<Dictionary>(key)); }
};
using ClanPtr = std::shared_ptr<Clan>;

}
