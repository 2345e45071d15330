/*
 * Hands the typed code, the wish for another picture or a cancel to the owner's callbacks, closing
 * first so that the owner may open a new box. An empty code is ignored.
 */
#include "features/login/PictureCode.h"

#include "runtime/display/PictureData.h"

namespace velora {

void PictureCode::onCompCreated() {
  btn_ok->setClickHandler([this] {
    if (input_code->text().empty()) return;
    close();
    onCode(input_code->text());
  });
  btn_refresh->setClickHandler([this] {
    close();
    onRefresh();
  });
  btn_cancel->setClickHandler([this] {
    close();
    onCancel();
  });
}

void PictureCode::setPicture(const rt::Bytes& file) {
  pic_code->setBitmapData(rt::PictureData::decode(file));
}

}  // namespace velora
