#pragma once

// What the hostess says in a box:
//
//   <Dialog>
//     <Hostess var="hostess"/>
//     <Button look="main" var="button_ok" label="确定" x="388" y="250" back="true"/>
//   </Dialog>
//
//   say(*hostess, "真的要走吗？");

#include <string>

#include "shell/HostessUI.h"

namespace velora {

/// Her bubble grows with a long text as far as the stage allows, and what stands below her words moves down.
/// What is longer still is pushed by a finger or the wheel.
void say(HostessUI& hostess, const std::string& markup);

}  // namespace velora
