// A new player's first outfit.

#include "features/login/character.schema.h"
#include "features/shop/outfits.schema.h"
#include "sandbox/Answers.h"

namespace velora::sandbox {

namespace {

class Character : public Answers {
 public:
  explicit Character(World& world) : Answers(world) {
    on(&cspkg::CSPkgBody::character, &cspkg::CSCharacterCmd::createCharacterReq,
       [this](Player& player, const cspkg::CSCharacterCreateReq& choice, cspkg::CSCharacterPkg& reply) {
         const auto refuse = [&](std::uint32_t code) {
           wire::choose(reply, &cspkg::CSCharacterCmd::createCharacterErrorRsp).emplace().errorCode = code;
           return false;
         };
         if (player.character.avatarId != 0) return refuse(cspkg::CS_CHARACTER_CREATE_ERROR_ALREADY_CREATED);
         const auto& outfits = this->world().tables().avatar;
         if (std::none_of(outfits.begin(), outfits.end(), [&](const cspkg::CSResAvatar& outfit) {
               return outfit.id == choice.avatarId && outfit.isDefault;
             })) {
           return refuse(cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_AVATAR);
         }
         player.character.sex = choice.sex;
         player.character.avatarId = choice.avatarId;
         player.character.list.emplace_back().avatarId = choice.avatarId;
         wire::choose(reply, &cspkg::CSCharacterCmd::createCharacterRsp).emplace();
         return true;
       });
  }
};

const Joins<Character> joins;

}  // namespace

}  // namespace velora::sandbox
