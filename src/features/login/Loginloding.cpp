/*
 * Shows how much of a load has arrived in whole percents, and at the end closes before it calls
 * what comes next.
 */
#include "features/login/Loginloding.h"

#include <cmath>

namespace velora {

void Loginloding::setProgress(double part) {
  downProgress->setValue(part);
  text_output->setText(std::to_string(std::lround(part * 100)) + "%");
}

void Loginloding::setLoader(const Ref<zk::QLoader>& loader) {
  load_.end();
  loader->progress.listen(load_, [this](const zk::LoadProgress& now) {
    // While the total is still 0 there is nothing to divide by.
    if (now.total > 0) setProgress(double(now.loaded) / double(now.total));
  });
}

void Loginloding::startTimer(std::function<void()> fun) {
  load_.end();
  setProgress(1);
  close();
  fun();
}

}  // namespace velora
