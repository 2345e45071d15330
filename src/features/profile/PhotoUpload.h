#pragma once

// Puts a picture into the photo store on the web, which gives it an address that everybody can load.
//
//   PhotoUpload::start(scope_, picture->encodeJpeg(90), [](const PhotoUpload::Outcome& outcome) { … });
//
// The store is asked which of its hosts takes the picture, and that gets it. Each upload ends in exactly one
// outcome. Pictures go to hosts of the store's domain only (Servers::photoDomain).

#include <functional>
#include <string>

#include "base/Scope.h"
#include "runtime/files/Bytes.h"

namespace velora {

class PhotoUpload {
 public:
  struct Outcome {
    enum End {
      Stored,     // text is the picture's address
      Refused,    // text is what the store says of it
      NotSent,    // there is no store, or it names no host
      Untrusted,  // it names a host that is not of its own
      Failed,     // the host could not be reached, or said nothing of use
    } end;
    std::string text = {};
  };
  using Done = std::function<void(const Outcome&)>;

  static void start(Scope& scope, rt::Bytes jpeg, Done done);

  // What the store's replies hold. A JSON object may stand in other text.
  /// "" when it names none.
  static std::string hostIn(const std::string& route);
  static Outcome outcomeIn(const std::string& reply);
};

}  // namespace velora
