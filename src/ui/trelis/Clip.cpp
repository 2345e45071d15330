/*
 * Plays numbered frames on a timer and shows them either from a cut sheet or from a symbol's
 * timeline. Every change of frame goes through Playing::setFrame(), which wraps the number, has
 * the subclass draw it and ends a playFromTo(). For sheets, setters mark the cut as changed;
 * changeClip() then takes frames from a pack or loads a file, and both ways meet in take(), which
 * shows the frame number held so far.
 */
#include "ui/trelis/Clip.h"

#include "runtime/display/Clip.h"
#include "ui/trelis/LoaderProxy.h"
#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

const Properties& Playing::properties() {
  static const Properties table(
      &Component::properties(),
      {property("frame", &Playing::setFrame), property("autoPlay", &Playing::setAutoPlay),
       property("interval", &Playing::setInterval),
       property("autoStopAtRemoved", &Playing::setAutoStopAtRemoved)});
  return table;
}

void Playing::setFrame(int frame) {
  frame_ = frame;
  if (totalFrame() == 0) return;
  // This is also what makes playing loop: with 6 frames the step after 5 asks for 6 and gets 0.
  if (frame < 0 || frame >= totalFrame()) frame_ = 0;
  showFrame(frame_);
  sendEvent(UIEvent::FRAME_CHANGED.name);
  // endFrame_ is -1 while no end is set, which a shown frame never equals.
  if (frame_ != endFrame_) return;
  stop();
  endFrame_ = -1;
  // Emptied before it runs, so the handler is called once and may itself start another
  // playFromTo() without losing the new handler.
  std::exchange(complete_, {}).execute();
}

void Playing::play() {
  timer_.end();
  setFrame(frame_);
  timer_ =
      rt::Runtime::current().timers().every(scope, std::max(1, interval_), [this] { setFrame(frame_ + 1); });
}

void Playing::stop() {
  timer_.end();
}

void Playing::gotoAndPlay(int frame) {
  setFrame(frame);
  play();
}

void Playing::gotoAndStop(int frame) {
  stop();
  setFrame(frame);
}

// The end may lie before the start: from 4 to 2 of 6 frames shows 4, 5, 0, 1, 2 and stops. The end
// is set only after playing has begun.
void Playing::playFromTo(int from, int to, const Handler& complete) {
  endFrame_ = -1;  // the first frame may be the old end
  gotoAndPlay(from < 0 ? 0 : from);
  complete_ = complete;
  endFrame_ = to < 0 ? lastFrame() : to;
  // Start and end are the same frame, which was shown before the end was known. Showing it again
  // stops the timer and runs the handler.
  if (frame_ == endFrame_) setFrame(frame_);
}

void Playing::setAutoPlay(bool autoPlay) {
  if (autoPlay_ == autoPlay) return;
  autoPlay_ = autoPlay;
  autoPlay ? play() : stop();
}

void Playing::setInterval(int milliseconds) {
  if (interval_ == milliseconds) return;
  interval_ = milliseconds;
  // A running timer keeps the interval it was started with, so it has to be started anew.
  if (isPlaying()) play();
}

void Playing::onStage() {
  if (autoPlay_) play();
}

void Playing::offStage() {
  // The frame number and autoPlay_ stay as they are, so an automatic clip goes on from the same
  // frame when it returns to the stage.
  if (autoStopAtRemoved_) stop();
}

void Playing::setDataSource(const Value& data) {
  if (data.isNumber()) return setFrame(data.integer());
  Component::setDataSource(data);
}

// ---- Clip

const Properties& Clip::properties() {
  static const Properties table(&Playing::properties(),
                                {property("url", &Clip::setUrl), property("clipX", &Clip::setClipX),
                                 property("clipY", &Clip::setClipY), property("autoSize", &Clip::setAutoSize),
                                 property("sizeGrid", &Clip::setSizeGrid).as(Property::Kind::Numbers)});
  return table;
}

void Clip::createChildren() {
  bitmap_ = make<rt::Picture>();
  add(bitmap_);
  setUrl(firstUrl_);
}

void Clip::setUrl(const std::string& url) {
  // An empty address leaves the present picture standing.
  if (url.empty() || url == url_) return;
  url_ = url;
  cutChanged();
}

void Clip::setClipX(int columns) {
  clipX_ = std::max(1, columns);
  cutChanged();
}

void Clip::setClipY(int rows) {
  clipY_ = std::max(1, rows);
  cutChanged();
}

void Clip::setAutoSize(bool autoSize) {
  autoSize_ = autoSize;
  cutChanged();
}

void Clip::setSizeGrid(const std::string& margins) {
  sizeGrid_ = StringUtils::fillArray(SizeGrid{4, 4, 4, 4}, margins);
  cutChanged();
}

void Clip::changeClip() {
  // A load still under way is dropped first, or its sheet could arrive late and replace the newer
  // one.
  load_.end();
  if (url_.empty()) return;
  if (App::asset().hasClass(url_)) return take(App::asset().getClips(url_, clipX_, clipY_));
  autoSize_ = false;
  frames_ = nullptr;
  bitmap_->setData(nullptr);
  load_ = App::loader().loadBMD(scope, url_, [this](const auto& sheet) {
    setBitmapData(sheet);
    sendEvent(UIEvent::IMAGE_LOADED.name);
  });
}

// Cuts with the counts of this moment. As long as no url is set, a later setClipX() or setClipY()
// does not cut the sheet again, so set the counts first.
void Clip::setBitmapData(const Ref<rt::PictureData>& sheet) {
  if (!sheet) return;
  take(std::make_shared<std::vector<Ref<rt::PictureData>>>(BitmapUtils::createClips(sheet, clipX_, clipY_)));
}

void Clip::take(Frames frames) {
  if (!frames || frames->empty()) return;
  // Known before width() is asked for below, so a clip without a set size scales its frames to
  // their own size.
  contentWidth = frames->front()->width();
  contentHeight = frames->front()->height();
  if (autoSize_) {
    auto scaled = std::make_shared<std::vector<Ref<rt::PictureData>>>();
    for (std::size_t i = 0; i < frames->size(); ++i) {
      scaled->push_back(BitmapUtils::scale9Bmd((*frames)[i], sizeGrid_, static_cast<int>(width()),
                                               static_cast<int>(height()), url_ + "_" + std::to_string(i)));
    }
    frames = scaled;
  }
  frames_ = std::move(frames);
  setFrame(frame());
}

void Clip::changeSize() {
  if (autoSize_) {
    cutChanged();
  } else if (frames_) {
    showFrame(frame());
  }
  Component::changeSize();
}

// Needs frames and a number within them, which setFrame() sees to. A frame 40 wide in a clip 100
// wide is drawn at a scale of 2.5.
void Clip::showFrame(int frame) {
  const auto& picture = (*frames_)[frame];
  bitmap_->setData(picture);
  bitmap_->setScaleX(width() / picture->width());
  bitmap_->setScaleY(height() / picture->height());
}

// ---- FrameClip

const Properties& FrameClip::properties() {
  static const Properties table(&Playing::properties(), {property("skin", &FrameClip::setSkin)});
  return table;
}

void FrameClip::setSkin(const std::string& skin) {
  if (skin == skin_) return;
  skin_ = skin;
  if (symbol_) symbol_->remove();
  symbol_ = App::asset().getAsset(skin);
  if (!symbol_) return;
  add(symbol_);
  setFrame(frame());
}

// A symbol without a timeline counts as one frame. With no symbol there are none, and setFrame()
// then only keeps the number.
int FrameClip::totalFrame() const {
  const auto clip = symbol_.as<rt::Clip>();
  return clip ? clip->frames() : symbol_ ? 1 : 0;
}

void FrameClip::showFrame(int frame) {
  // The timeline counts from 1, the frame number here from 0.
  if (const auto clip = symbol_.as<rt::Clip>()) clip->gotoAndStop(frame + 1);
}

}  // namespace velora::trelis
