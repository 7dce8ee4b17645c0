#pragma once

#include "StandIns/Backend/Administration/AdministeredResources.h"

namespace StandIns {

// The administration of the live configuration, as the designers' workbench uses it, below /administration/production
// and /administration/staging. Records go up as {"data": record} and come down as {"id": ..., "href": ..., "data":
// record}.
class Administration : public Service {
public:
    using Handler = std::function<Answer(const Request &request, const std::string &environment)>;

    explicit Administration(Frame &frame);

    // All requests need this key, in the header "x-api-key". It is chosen at random at the first start.
    std::string Key();
    void SetKey(std::string_view key) { frame.Keep("administrationKey", key); }
    // The author of all changes to records, since all requests use the same key.
    static constexpr std::string_view Author = "apiKey:workbench";

    void OnPath(std::string_view method, std::string_view path, Handler handler);
    static Dictionary Payload(const Request &request);
    static Dictionary Envelope(const Dictionary &record, const std::string &address);

private:
    Answer Create(const Request &request, const std::string &environment);
    Answer List(const Request &request, const std::string &environment);
    Answer Read(const Request &request, const std::string &environment);
    Answer Update(const Request &request, const std::string &environment);
    Answer Delete(const Request &request, const std::string &environment);
    Answer Move(const Request &request, const std::string &environment);
    Answer PushChanges(const Request &request, const std::string &environment);
    Answer ReadFingerprint(const Request &request, const std::string &environment);

    static const ResourceKind &KindOf(const Request &request);
    // The record that the request names; a missing one is refused with 404.
    Dictionary Existing(const Request &request, const std::string &environment);
    Answer AnswerWith(const ResourceKind &kind, const Dictionary &record, const std::string &environment);
    // Refuses mistakes that a check of the members' types can't find, such as a device in two groups.
    void Check(const std::string &environment, const ResourceKind &kind, const Dictionary &record);

    AdministeredResources &resources;
};

}
