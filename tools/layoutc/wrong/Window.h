// A class whose layout has another name.
class Window : public innerUI {};
