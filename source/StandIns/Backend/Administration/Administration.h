#pragma once

#include "StandIns/Backend/Administration/AdministeredResources.h"

namespace StandIns {

// What the designers' workbench asks of the live configuration's administration, below /administration/production and
// /administration/staging. Records go up as {"data": record} and come down as {"id": ..., "href": ..., "data": record}.
class Administration : public Service {
public:
    using Handler = std::function<Answer(const Request &request, const std::string &environment)>;

    explicit Administration(Frame &frame);

    // Whoever asks for anything needs it, in the header "x-api-key". Drawn at the first start.
    std::string Key();
    void SetKey(std::string_view key) { frame.Keep("administrationKey", key); }
    // What stands as the author where it was done with the key.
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
    // One that is not there is refused with 404.
    Dictionary Existing(const Request &request, const std::string &environment);
    Answer AnswerWith(const ResourceKind &kind, const Dictionary &record, const std::string &environment);
    // Beyond what each member may hold.
    void Check(const std::string &environment, const ResourceKind &kind, const Dictionary &record);

    AdministeredResources &resources;
};

}
