int main() {
    fmt::print(stderr, "There is nothing to play yet.\n");
    return 1;
}
